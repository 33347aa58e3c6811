import { useState } from 'react';
import { goBack, setRoute } from '../data/view/navigation';
import { isAt, ROUTES } from '../data/view/route';
import { dispatch, state } from '../store/access';
import { useSelect } from '../store/hooks';
import { EditTeamList } from './EditTeamList';
import { TeamListView } from './TeamListView';

type Properties = { jid: string; name: string; onBack: () => void };

const Team = (list: Properties) => {
  const [isEditing, setEditing] = useState(false);
  return isEditing ? (
    <EditTeamList jid={list.jid} onClose={() => setEditing(false)} />
  ) : (
    <TeamListView {...list} onEdit={() => setEditing(true)} />
  );
};

/** The name in a route is free text: only the JID behind it cannot hold a "/". */
const readList = (route: string) => /([^/]*)\/([^/?]+)\/?(?:\?[^/]*)?$/.exec(route)?.slice(1) ?? [];

/** Two screens that links have opened one after the other would lead back and forth for ever. */
const LINKED = [ROUTES.teamList, ROUTES.userProfile];
const back = () => (LINKED.some((path) => isAt(state().previousRoute, path)) ? void dispatch(setRoute(ROUTES.groups)) : goBack());

/** A team list, to read and to edit: the one that the files tab hands in, else the one that the route names. */
export const TeamListScreen = (given: Partial<Properties>) => {
  const route = useSelect((current) => current.route);
  const [nameInRoute = '', jidInRoute = ''] = readList(route);
  const { jid = jidInRoute, onBack = back } = given;
  const name = useSelect(({ objects }) => objects.get(jid)?.name) ?? given.name ?? nameInRoute;
  return <Team key={jid} jid={jid} name={name} onBack={onBack} />;
};
