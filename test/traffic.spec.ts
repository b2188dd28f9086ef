import { expect } from '@playwright/test';
import { nameSentence, ownSentence, positionSentence } from './aisSentence';
import { launchBoat } from './boat';
import { openBrivanta } from './brivanta';
import { test } from './ending';

test('the boat’s own receiver warns of a ship near the boat while the chart shows another ocean', async ({
  page,
}) => {
  const boat = await launchBoat();
  const own = { mmsi: 227000001, lat: 43.16, lon: 5.3, sog: 6, cog: 0, hdg: 0 };
  /** All hold their course; the trader comes from ahead, 2.4 NM off at 12 kn. */
  const hear = () => {
    boat.says({
      'navigation.position': { latitude: own.lat, longitude: own.lon },
      'navigation.speedOverGround': 3.0867,
      'navigation.courseOverGroundTrue': 0,
    });
    boat.hears([
      ownSentence(own),
      positionSentence({ mmsi: 211000001, lat: 43.2, lon: 5.3, sog: 12, cog: 180, hdg: 180 }),
      nameSentence(211000001, 'TRADER <B>', 71),
    ]);
  };
  const web = await openBrivanta(page, {
    stored: {
      'brivanta-signalk-endpoint': boat.address,
      'brivanta-overlays': { showAIS: true, showCPATCPA: true },
    },
    view: { lat: -20, lng: -150, zoom: 6 },
  });
  await expect(page.getByText('No collision watch')).toBeVisible();

  const alarm = page.getByRole('alert').filter({ hasText: 'Collision risk' });
  await expect(async () => {
    hear();
    await expect(alarm).toContainText(
      /TRADER <B>, 2\.4 NM off, bearing 000°, passes at 0\.00 NM in 8 min\. .*engine: Alter course to starboard/,
      { timeout: 3000 },
    );
  }).toPass();
  await expect(page.getByText('No collision watch')).toHaveCount(0);
  await expect(alarm).not.toContainText('more'); // the own transponder is no ship
  await alarm.getByRole('button', { name: 'Silence alarm' }).click();
  await expect(alarm).toHaveCount(0);

  await web.standins.close(); // at sea nothing else answers
  await expect(async () => {
    hear();
    boat.hears([positionSentence({ mmsi: 227000002, lat: 43.17667, lon: 5.32285, sog: 6, cog: 270 })]);
    await expect(alarm).toContainText(/Unknown 227000002, 1\.4 NM off, .* passes at 0\.0\d NM in 10 min/, {
      timeout: 3000,
    });
  }).toPass();
});

test('a beacon that calls for help ends a demonstration, whose ships would hide it', async ({ page }) => {
  const boat = await launchBoat();
  await openBrivanta(page, {
    stored: { 'brivanta-signalk-endpoint': boat.address, 'brivanta-instruments-visible': 'true' },
  });
  await page.getByRole('button', { name: 'Toggle debug mode' }).click();
  await page.getByRole('button', { name: 'Start simulation' }).first().click();
  await expect(page.getByText('SIMULATION', { exact: true })).toBeVisible();
  const alarm = page.getByRole('alert').filter({ hasText: 'Distress: person in the water' });
  await expect(async () => {
    boat.says({ 'navigation.position': { latitude: 43.2, longitude: 5.3 } });
    boat.hears([positionSentence({ mmsi: 972000001, lat: 43.21, lon: 5.3, navstatus: 14 })]);
    await expect(alarm).toContainText('0.60 NM off, bearing 000°', { timeout: 3000 });
  }).toPass();
  await expect(page.getByText('SIMULATION', { exact: true })).toHaveCount(0);
});
