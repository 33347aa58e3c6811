/*
 * Measures the longest block of the page in the user list of a new group, first while somebody
 * types a search and then while a person is marked. The steps before open that list and set its
 * department filter; both readings then share the one page.
 */
import { press } from '../../testing/steps';
import { againstYardstick, longestBlock, type ScreenMeasurement } from '../chromium';

/** 2,000 people from whom one picks. */
export const measure: ScreenMeasurement = async ({ signIn }) => {
  const page = await signIn();
  await press(page, 'Create', 'Group');
  await page.getByRole('textbox', { name: 'Name' }).fill('Night Watch');
  await press(page, 'Confirm', 'Add Users', 'Filter', /^Department/, 'Clear');
  await page.getByRole('checkbox', { name: 'Fire Department', exact: true }).tap();
  await press(page, 'Save', 'Confirm');

  const box = page.getByRole('textbox', { name: 'Search for user...' });
  const person = page.getByRole('button', { name: /Anna Bakker/ }).first();
  const type = async () => {
    // The last reading may have left a search in the box. Emptying it and waiting for the person
    // happens before the clock runs.
    await box.fill('');
    await person.waitFor();
    return longestBlock(page, () => box.pressSequentially('emma', { delay: 100 }));
  };
  const mark = async () => {
    await box.fill('');
    await person.waitFor();
    return longestBlock(page, () => person.tap());
  };
  return [
    await againstYardstick(page, 'The longest block while one looks for somebody among 2,000 people', 1.5, type),
    await againstYardstick(page, 'The longest block when one of 2,000 people is marked', 1, mark),
  ];
};
