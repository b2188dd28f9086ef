import { expect, type Page } from '@playwright/test';
import { type Boat, launchBoat } from './boat';
import { activeRoute, openBrivanta } from './brivanta';
import { test } from './ending';
import { type RaymarinePilot, startRaymarinePilot } from './raymarinePilot';

const route = activeRoute('Round the Glénan', [
  { lat: 47.6, lng: -4.2, name: 'Berth' },
  { lat: 47.6, lng: -4.14, name: 'First mark' },
  { lat: 47.56, lng: -4.14, name: 'Second mark' },
  { lat: 47.56, lng: -4.3, name: 'Third mark' },
]);

const position = { latitude: 47.55, longitude: -4 };

let pilot: RaymarinePilot;
let boat: Boat;
test.beforeEach(async ({ page }) => {
  pilot = await startRaymarinePilot();
  boat = await launchBoat({ pilot });
  await openBrivanta(page, {
    stored: { 'brivanta-signalk-endpoint': boat.address, 'brivanta-instruments-visible': 'true', ...route },
  });
});

const cardOf = (page: Page) => {
  const card = page
    .getByRole('region', { name: 'Instruments' })
    .getByRole('region', { name: 'Autopilot', exact: true });
  const press = (name: string) => card.getByRole('button', { name }).click();
  return {
    card,
    press,
    async choose(mode: string) {
      await press(mode);
      await press('Confirm');
    },
    async set(label: string, degrees: string) {
      await card.getByRole('textbox', { name: label }).fill(degrees);
      await press('Set');
    },
    carriedOut: card.getByRole('img', { name: 'Carried out', exact: true }),
  };
};

test('each order reaches the pilot as its button says', async ({ page }) => {
  boat.sendValues({ 'navigation.position': position, 'navigation.magneticVariation': -0.0873 }); // 5° west
  const { card, choose, set, carriedOut } = cardOf(page);
  await expect(card).toContainText('STANDBY');
  const reaches = async (command: string) => {
    await expect.poll(() => pilot.commands.splice(0)).toEqual([command]);
    await expect(carriedOut).toBeVisible({ timeout: 10_000 });
  };
  await choose('Auto');
  await reaches('mode auto');
  await set('HDG', '358');
  await reaches('heading 3'); // magnetic
  await choose('Wind Vane');
  await reaches('mode wind');
  for (const angle of ['-45', '120']) {
    await set('AWA', angle);
    await reaches(`wind angle ${angle}`);
  }
  await choose('Standby');
  await reaches('mode standby');
  await set('HDG', '90');
  await expect(card.getByRole('alert')).toHaveText('Not carried out: choose "Auto" first');
});

test('an order that the pilot ignores isn’t confirmed, and the next "Standby" reaches it at once', async ({
  page,
}) => {
  const { card, choose, press, carriedOut } = cardOf(page);
  await expect(card).toContainText('STANDBY');
  pilot.obeys = false;
  await choose('Auto');
  await expect(card.getByRole('alert')).toContainText('Not confirmed', { timeout: 10_000 });
  await expect(card).toContainText('Route STANDBY');
  pilot.mode = 'auto'; // it obeys late
  await expect(carriedOut).toBeVisible();
  await expect(card.getByRole('alert')).toHaveCount(0);

  Object.assign(pilot, { obeys: true, mode: 'route' }); // as set at its own control head
  await expect(card).toContainText('Route ROUTE');
  await press('Auto');
  await choose('Standby'); // while it asks whether to engage
  await expect(card).toContainText('Route STANDBY');
  expect(pilot.commands).toEqual(['mode auto', 'mode standby']);

  pilot.isOn = false;
  await expect(card).toContainText('The autopilot has been silent for');
});

test('the instruments lead on from mark to mark, after a restart too, and from the mark to which the sailor goes back on the plotter', async ({
  page,
}) => {
  // No step is longer than 2 miles: it would be ignored as a leap of the GPS position.
  const sail = (latitude: number, longitude: number, course: number) =>
    boat.sendValues({
      'navigation.position': { latitude, longitude },
      'navigation.speedOverGround': 3,
      'navigation.courseOverGroundTrue': course,
    });
  const nextPoint = async () => {
    const { nextPoint } = (await boat.readValue('v2/api/vessels/self/navigation/course')) as Course;
    return nextPoint && [nextPoint.position.latitude, nextPoint.position.longitude];
  };
  const { press, carriedOut } = cardOf(page);
  await expect(async () => {
    sail(47.6, -4.17, Math.PI / 2);
    await expect(page.getByText('47°36.000′N')).toBeVisible({ timeout: 2000 });
  }).toPass();
  await press('Send Route to MFD (4 wpts)');
  await press('Confirm');
  await expect(carriedOut).toBeVisible();
  expect(await nextPoint()).toEqual([47.6, -4.14]);
  await expect(async () => {
    sail(47.58, -4.14, Math.PI);
    expect(await nextPoint()).toEqual([47.56, -4.14]);
  }).toPass();
  await page.reload();
  await expect(async () => {
    sail(47.56, -4.17, -Math.PI / 2);
    expect(await nextPoint()).toEqual([47.56, -4.3]);
  }).toPass();

  // On the plotter the sailor goes back to the second mark.
  await boat.putValue('v2/api/vessels/self/navigation/course/activeRoute/pointIndex', 2);
  const sentRoute = () => page.evaluate(() => localStorage.getItem('brivanta-sent-route'));
  await expect(async () => {
    sail(47.56, -4.171, -Math.PI / 2);
    expect(await sentRoute()).toContain('"next":2');
  }).toPass();
  expect(await nextPoint()).toEqual([47.56, -4.14]);
  await expect(async () => {
    sail(47.56, -4.141, Math.PI / 2);
    expect(await nextPoint()).toEqual([47.56, -4.3]);
  }).toPass();
});

interface Course {
  nextPoint: { position: { latitude: number; longitude: number } } | null;
}
