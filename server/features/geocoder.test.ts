/*
 * Calls the search route's handler directly with a Call that holds only fields, all that this
 * handler reads, and expects exactly one spot for each address.
 */
import type { Call } from '../routing';
import { geocoder } from './geocoder';

test.each([
  ['12 Rope Street', 'Rope Street 12'],
  ['rope street 12', 'Rope Street 12'],
  ['Harbour Quay 131, Harbour Town', 'Harbour Quay 131'],
  ['Rope', 'Rope Street'],
  ['Warehouse 12', 'Warehouse 12'],
  ['Harbour Town', 'Harbour Town'],
])('"%s" leads to %s', async (address, name) => {
  const reply = await geocoder.routes!['POST /geocode/search']({ fields: new URLSearchParams({ address }) } as Call);
  expect(JSON.parse(String(reply)).map((spot: { name: string }) => spot.name)).toEqual([name]);
});
