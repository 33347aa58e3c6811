/*
 * Fills the app's own store with the parsed answers to a log-in, and times that filling and then
 * the change of a single affiliation. Importing it binds the store and registers the side effects
 * before anything is dispatched. Both measurements work on the one global store: the last filling
 * leaves the content on which the affiliations are changed. `startAnew` gives other measurements
 * the same beginning.
 */
import { storeListing } from '../../src/data/files/objects';
import { updateAffiliations } from '../../src/data/sets/membership';
import { storeHistories, storeOrganisation } from '../../src/data/sets/organisation';
import { storeMembers } from '../../src/data/sets/rosters';
import { setMe } from '../../src/data/sets/workspace';
import { registerSideEffects } from '../../src/data/sideEffects';
import { AppStore } from '../../src/root/store';
import { bindStore } from '../../src/store/access';
import { readListing, type ItemQueryReply, type LoginItemsReply } from '../../src/data/sets/itemQuery';
import type { Answers } from './answers';
import { median, repeat, time, type Measurement } from './measure';

const { dispatch } = AppStore;
bindStore(AppStore);
registerSideEffects();

const storeLogIn = (reply: LoginItemsReply) => {
  const { me } = reply.query;
  dispatch(storeOrganisation(reply));
  // Both lists have to be in the reply, since spreading an undefined one throws.
  dispatch(storeHistories([me, ...me['groups(mine)'], ...me['incidents(mine)']]));
};

type Parsed = { [A in keyof Answers]: any };
const parse = (answers: Answers) => Object.fromEntries(Object.entries(answers).map(([name, text]) => [name, JSON.parse(text)])) as Parsed;

/** Brings the organisation into the empty store, as a log-in does. */
const fillStore = ({ logIn, roster, members, files }: Parsed) => {
  storeLogIn(logIn);
  dispatch(storeMembers(roster as ItemQueryReply));
  dispatch(storeMembers(members as ItemQueryReply));
  dispatch(storeListing(readListing(files)));
};

/** The store as it is right after a log-in, whatever was measured before. */
export const startAnew = (answers: Answers) => {
  dispatch({ type: 'CLEAR_STATE' });
  fillStore(parse(answers));
};

export const organisation: Measurement = (answers) => {
  const emptied = () => {
    dispatch({ type: 'CLEAR_STATE' });
    dispatch(setMe('alice@localhost'));
    // Parsed again for each run, so that none is handed objects that an earlier run has already
    // dispatched.
    return parse(answers);
  };
  // The yardstick for the filling: where parsing takes 40 ms, the filling may take 120.
  const reading = median(repeat(() => time(parse, () => answers)));
  const filling = median(repeat(() => time(fillStore, emptied)));

  let isManager = false;
  // Turns the role round on each call, first to manager and then back to member, so that no push
  // repeats the one before.
  const promote = () => {
    isManager = !isManager;
    const affiliation = isManager ? 'manager' : 'member';
    return { setJid: 'd1@agency.localhost', affiliations: [{ jid: 'p7@localhost', affiliation }] };
  };
  const pushing = median(repeat(() => time((push) => dispatch(updateAffiliations(push)), promote), 99));

  return [
    { name: 'The answers to a log-in enter the store', ms: filling, limit: 3 * reading, basis: '3 × JSON.parse' },
    { name: 'One member has changed', ms: pushing, limit: 2 },
  ];
};
