import { mayTouch } from '../roles';
import { json, refuse, text, type Feature } from '../routing';
import { element } from '../xml';

const RAPID_SOS = 'application/x-vnd.ostrevan.rapidsos';
const NO_DATA = 'rapidsos:error:no_data_found';

/** Services outside, reached through the server. The sample's are played: each gives back what it was asked. */
const digits = (text: string) => text.replace(/\D/g, '');

export const integrations: Feature = {
  routes: {
    /** Where somebody is who has called for help. */
    'GET /integration/:id/location': ({ world, user, fields }) => {
      const caller = digits(text(fields, 'caller_id'));
      const call = [...world.objects.values()].find(({ type, name }) => type === RAPID_SOS && digits(name) === caller);
      if (!call || !mayTouch(world, user, call, 'view_object')) refuse('Nothing is known of this caller', { key: NO_DATA }, 404);
      return { jid: call.jid, caller_id: caller, latitude: call.latitude, longitude: call.longitude };
    },
    'POST /external_integration/fire_event': ({ world, session, fields }) => {
      const id = text(fields, 'integration_id');
      const isKnown = Object.values(world.settings.external_integrations).some((list) => list.some((integration) => integration.id === id));
      if (!isKnown) refuse('There is no such integration');
      const answer = JSON.stringify({ type: text(fields, 'type'), data: json(text(fields, 'data'), () => true) });
      // To the asking device alone, because each numbers its requests from 0. It comes after the reply to this request.
      const frame = element('message', { xmlns: 'jabber:client', from: `integration.${world.domain}`, seq: text(fields, 'seq') }, answer);
      setTimeout(() => session.send?.(frame.xml), 100);
    },
  },
};
