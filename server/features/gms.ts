/*
 * Looks up incidents in world.gms and attaches them to objects. A query that finds nothing answers
 * with null, while an update that finds nothing refuses.
 */
import { refuse, text, type Feature } from '../routing';
import { change, objectFor } from '../tree';

/** The incidents of the national dispatch system, which keeps them up to date. */
export const gms: Feature = {
  routes: {
    'POST /api/objects/gms/query': ({ world, fields }) => {
      const [room, number] = [text(fields, 'control_room'), text(fields, 'incident_number')];
      text(fields, 'discipline');
      const found = world.gms.find(({ Meldkamer, IncidentNummer }) => Meldkamer === room && IncidentNummer === number);
      return { result: found ?? null };
    },
    'POST /api/objects/gms/update': ({ world, user, fields }) => {
      const object = objectFor(world, user, text(fields, 'jid'), 'change_object');
      // The number comes from the object, not the request, so an update renews the incident that
      // the object already carries and cannot switch it to another.
      const { IncidentNummer: number } = (object.gms_data ?? {}) as { IncidentNummer?: string };
      const result = world.gms.find(({ IncidentNummer }) => IncidentNummer === number) ?? refuse('There is no such incident');
      change(world, object, user, { gms_data: result });
      return { result };
    },
  },
};
