import { ApiEndpoints } from '../../net/endpoints';
import { fetchAccepted, post, RequestError } from '../../net/request';
import { buildEndpoint } from '../../net/servers';
import type { Reply, TaskReply } from '../sets/requests';
import { waitForTask } from '../sets/serverTasks';
import type { TeamListAffiliation, TeamListMember } from './slice';

/** What is to change in a list: people to add and to delete, and what people are to become. */
export type TeamListUpdate = { add?: string[]; delete?: string[]; affiliations?: Record<string, TeamListAffiliation> };
type Applied = Reply & { not_permitted_users?: string[] };

const ask = <T = Reply>(path: string, fields: Record<string, string>) => fetchAccepted<T>(buildEndpoint(path), post(fields));

export const TeamListApi = {
  getTeamList: (list: string) => ask<{ team_list?: TeamListMember[] }>(ApiEndpoints.GET_TEAM_LIST, { team_list_jid: list }),

  updateTeamList: (list: string, update: TeamListUpdate) =>
    ask(ApiEndpoints.UPDATE_TEAM_LIST, { team_list_jid: list, team_list_data: JSON.stringify(update) }),

  /** On an asynchronous server the answer names the task to wait for. */
  applyTeamList: (list: string, set: string, isAsync = false) =>
    ask<Applied & TaskReply>(isAsync ? ApiEndpoints.APPLY_TEAM_LIST_ASYNC : ApiEndpoints.APPLY_TEAM_LIST, {
      team_list_jid: list,
      group_jid: set,
    }),

  mergeTeamList: (target: string, source: string) =>
    ask(ApiEndpoints.TEAM_LIST_MERGE, { source_team_list_jid: source, target_team_list_jid: target }),

  importUsers: (list: string, tempFileUri: string) =>
    ask(ApiEndpoints.TEAM_LIST_IMPORT, { team_list_jid: list, temp_file_uri: tempFileUri, merge: 'true' }),
};

/** Brings the people of a list into a group or an incident. The result names those whom the server did not let in. */
export const applyTeamListAndWait = async (list: string, set: string, isAsync = false): Promise<Applied> => {
  const reply = await TeamListApi.applyTeamList(list, set, isAsync);
  if (!isAsync) return reply;
  if (!reply.task_id) throw new RequestError('No response');
  return waitForTask<Applied>(reply.task_id);
};
