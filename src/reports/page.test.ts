/*
 * Null, undefined and an empty record all have to reach the page as the same text, "{}".
 */
import { PAGE_SCRIPT } from '../data/reports/template';
import { completePage } from './page';

test.each([[null], [undefined], [{}]])('a report into which nothing has been written (%s) opens as an empty form', (data) =>
  expect(completePage(PAGE_SCRIPT, { jid: '7@object.quelm.test', data }, { jid: 'fire' }, 'view')).toContain('"data":"{}"'),
);
