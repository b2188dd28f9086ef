import { expect } from '@playwright/test';
import { nameSentence, ownShipSentence, positionSentence } from './aisSentence';
import { launchBoat } from './boat';
import { openBrivanta } from './brivanta';
import { test } from './ending';

test('AIS gives a collision alarm near the boat while the chart shows another ocean, also without a network', async ({
  page,
}) => {
  const boat = await launchBoat();
  const ownBoat = { mmsi: 227000001, lat: 43.16, lon: 5.3, sog: 6, cog: 0, hdg: 0 };
  /** Sends the boat's own data and those of a trader ahead, 2.4 NM off at 12 kn, on opposite courses. */
  const sendTraffic = () => {
    boat.sendValues({
      'navigation.position': { latitude: ownBoat.lat, longitude: ownBoat.lon },
      'navigation.speedOverGround': 3.0867, // m/s: 6 kn
      'navigation.courseOverGroundTrue': 0,
    });
    boat.sendSentences([
      ownShipSentence(ownBoat),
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
    sendTraffic();
    await expect(alarm).toContainText(
      /TRADER <B>, 2\.4 NM off, bearing 000°, passes at 0\.00 NM in 8 min\. .*engine: Alter course to starboard/,
      { timeout: 3000 },
    );
  }).toPass();
  await expect(page.getByText('No collision watch')).toHaveCount(0);
  await expect(alarm).not.toContainText('more'); // the boat's own transponder isn't counted as a ship
  await alarm.getByRole('button', { name: 'Silence alarm' }).click();
  await expect(alarm).toHaveCount(0);

  await web.standins.close(); // no network from here on
  await expect(async () => {
    sendTraffic();
    boat.sendSentences([
      positionSentence({ mmsi: 227000002, lat: 43.17667, lon: 5.32285, sog: 6, cog: 270 }),
    ]);
    await expect(alarm).toContainText(/Unknown 227000002, 1\.4 NM off, .* passes at 0\.0\d NM in 10 min/, {
      timeout: 3000,
    });
  }).toPass();
});

test('a distress beacon ends the simulation and gives an alarm', async ({ page }) => {
  const boat = await launchBoat();
  await openBrivanta(page, {
    stored: { 'brivanta-signalk-endpoint': boat.address, 'brivanta-instruments-visible': 'true' },
  });
  await page.getByRole('button', { name: 'Toggle demonstration mode' }).click();
  await page.getByRole('button', { name: 'Start simulation' }).first().click();
  await expect(page.getByText('SIMULATION', { exact: true })).toBeVisible();
  const alarm = page.getByRole('alert').filter({ hasText: 'Distress: person in the water' });
  await expect(async () => {
    boat.sendValues({ 'navigation.position': { latitude: 43.2, longitude: 5.3 } });
    // Numbers that begin with 972 belong to beacons for a person overboard.
    boat.sendSentences([positionSentence({ mmsi: 972000001, lat: 43.21, lon: 5.3, navstatus: 14 })]);
    await expect(alarm).toContainText('0.60 NM off, bearing 000°', { timeout: 3000 });
  }).toPass();
  await expect(page.getByText('SIMULATION', { exact: true })).toHaveCount(0);
});
