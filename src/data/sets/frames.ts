/*
 * Turns pushed XML items about sets into the app's own pushes: profiles, memberships and
 * invitations. The handlers keep no state between calls; each reads its items, checks them and
 * hands the result to push. An odd profile or member is refused, while a faulty invitation is
 * merely skipped.
 */
import { first } from '../../core/xml';
import { all, attribute, isJid, need, refuse, secondPart, splitNode, textsOf, type Handler } from '../../net/xmpp/elements';
import { push, type Pushes } from '../pushes';
import { checkedSet } from './checked';

/** Some servers escape the quotes once more than XML does. Where there are others, these belong to what somebody has typed or pasted. */
const readProfile = (text: string) => checkedSet(JSON.parse(text.includes('"') ? text : text.replaceAll('&quot;', '"')));

export const profilesHandler: Handler = (items) => {
  for (const element of all(items, 'json')) {
    // A class holding "qm:dept-profile" gives "dept", which travels on as the type of the push.
    const [, type] = /qm:(group|dept|user|incident)-profile/.exec(attribute(element, 'class')) ?? refuse('a profile of no known kind');
    const set = readProfile(element.textContent ?? '') ?? refuse('a profile of nobody');
    push('profile', { set, type: type as Pushes['profile']['type'] });
  }
};

/**
 * A prefix that is not listed gives the type undefined; the member is still passed on.
 */
const MEMBER_TYPES: Record<string, string | undefined> = { xmpp: 'user', dept: 'dept', group: 'group' };
const MEMBER_NODES = ['depts', 'users', 'groups', 'members'];

/**
 * An item id such as "xmpp:ann@h" is split at the colon: the prefix picks the type, "user", and
 * the rest is the member's JID. Nodes of other kinds are ignored.
 */
export const affiliationHandler: Handler = (items, node) => {
  const { setJid, kind } = splitNode(node);
  if (!MEMBER_NODES.includes(kind)) return;
  const affiliations = all(items, 'item').map((item) => {
    const [prefix, jid] = attribute(item, 'id').split(':');
    if (!isJid(jid)) refuse('a member without a name');
    const text = textsOf(need(item, '*'));
    return {
      type: MEMBER_TYPES[prefix],
      jid,
      affiliation: text('affiliation') ?? '',
      alias: text('name') ?? '',
      profileHash: text('profile') ?? '',
    };
  });
  // All members of a frame go out in one push, after the last has been read.
  if (affiliations.length > 0) push('affiliation', { setJid, affiliations });
};

/** An invitation that lacks a part is passed over. */
export const invitationHandler: Handler = (items, node) => {
  if (splitNode(node).kind !== 'invites') return;
  for (const item of all(items, 'item')) {
    const user = first(item, 'user');
    const target = user && first(user, 'invited-to');
    if (!target) continue;
    const text = textsOf(target);
    const invite = {
      invitee: secondPart(attribute(item, 'id')),
      status: first(user, 'status')?.textContent ?? '',
      targetId: text('jid-bare') ?? '',
      targetName: text('name') ?? '',
    };
    // Missing texts have become '' above, so they fail here instead of reaching the store half
    // filled.
    if (invite.status && invite.targetName && isJid(invite.invitee) && isJid(invite.targetId)) push('invite', invite);
  }
};
