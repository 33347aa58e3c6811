import { json, refuse, text, type Feature } from '../routing';
import { element } from '../xml';

/** Services outside, reached through the server. The sample's are played: each gives back what it was asked. */
export const integrations: Feature = {
  routes: {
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
