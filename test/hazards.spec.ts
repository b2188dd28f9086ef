import { expect } from '@playwright/test';
import type { LatLng } from '../common/sphere';
import { HOUR_MS } from '../common/utcTime';
import { SHOM_TIDAL_STATIONS, type ShomTidalSite, streamAt } from '../ui/ocean/streams/shomCurrentService';
import { launchBoat } from './boat';
import { activeRoute, importForecastFile, openBrivanta, panelHead } from './brivanta';
import { test } from './ending';
import { forecastFile, hoursEvery } from './forecastFile';

const layers = (...on: string[]) => ({
  'brivanta-overlays': Object.fromEntries(on.map((key) => [key, true])),
});

test('a route across 180° into a cyclone’s cone gives one warning, which stays with its age when the service fails', async ({
  page,
}) => {
  await page.clock.install();
  const suvaToTonga = activeRoute('Tonga', [
    { lat: -18.2, lng: 178.4 },
    { lat: -21.1, lng: -175.2 },
  ]);
  const { standins } = await openBrivanta(page, {
    view: { lat: 48, lng: -5, zoom: 6 }, // another ocean
    stored: { ...suvaToTonga, ...layers('showTropicalCyclones') },
  });
  const warning = page.getByText('Route crosses forecast cone of Ula (Cat 1)');
  await expect(warning).toHaveCount(1);
  standins.setFaults({ cyclones: { status: 503 } });
  await page.clock.fastForward('24:00:00');
  await expect(page.getByText(/^Cyclones: (2[4-9]|3\d)h old$/)).toBeVisible();
  await page.reload();
  await expect(warning).toHaveCount(1);
  await expect(page.getByRole('alert').filter({ has: warning })).toContainText(
    /The advisory is (2[4-9]|3\d)h(\d+m)? old\./,
  );
});

/** 20 knots from the south-west around a position for a day and a half. */
const southWesterly = ({ lat, lng }: LatLng) =>
  forecastFile({
    south: Math.floor(lat) - 2,
    west: Math.floor(lng) + 357, // 3 degrees to the west, counted from 0 to 360
    rows: 13,
    columns: 17,
    stepDeg: 0.5,
    forecastHours: hoursEvery(1, 36),
    eastWindMps: 7.28, // 20 knots × sin 45°
    northWindMps: 7.28,
  });

const blanchard = SHOM_TIDAL_STATIONS.find(({ id }) => id === 'shom-raz-blanchard') as ShomTidalSite;
/** Time from slack water to the strongest stream in the stand-in for NOAA's tidal currents. */
const QUARTER_MS = 186.3 * 60_000;

/** Waters with strong tidal streams. `southWestwards` is highest when the stream sets to the south-west, against the wind. */
const RACES = [
  {
    name: 'the Raz Blanchard',
    view: { lat: blanchard.lat, lng: blanchard.lng, zoom: 9 },
    southWestwards(time: number) {
      const { speed, direction } = streamAt(blanchard, time);
      return direction === blanchard.ebbDir ? speed : 0;
    },
  },
  {
    name: 'American narrows',
    view: { lat: 40.1, lng: -73.9, zoom: 11 },
    southWestwards: (time: number) => -Math.sin(((Math.PI / 2) * time) / QUARTER_MS),
  },
];

for (const { name, view, southWestwards } of RACES)
  test(`wind against the stream is marked in ${name}, and no longer after the tide has turned`, async ({
    page,
  }) => {
    const hours = Array.from({ length: 13 }, (_, i) => Math.ceil(Date.now() / HOUR_MS + i) * HOUR_MS);
    const time = hours.reduce((best, hour) => (southWestwards(hour) > southWestwards(best) ? hour : best));
    await page.clock.install({ time });
    await openBrivanta(page, {
      view,
      stored: layers('showWindAgainstCurrent'),
    });
    await importForecastFile(page, southWesterly(view), 36);
    await panelHead(page, 'Forecast').click();

    const risk = page.getByText('Wind against current: dangerous sea');
    const pointAtRace = async () => {
      const { x, y, width, height } = (await page.locator('.leaflet-container').first().boundingBox()) ?? {
        x: 0,
        y: 0,
        width: 0,
        height: 0,
      };
      await page.mouse.move(x + width / 2 + 60, y + height / 2 + 60);
      await page.mouse.move(x + width / 2, y + height / 2);
    };
    await expect(async () => {
      await pointAtRace();
      await expect(risk).toBeVisible({ timeout: 500 });
    }).toPass();
    await page.clock.fastForward('06:00:00');
    await expect(async () => {
      await pointAtRace();
      await expect(risk).toBeHidden({ timeout: 500 });
    }).toPass();
  });

test('without current data the layer "Wind vs Current" says that nothing is judged', async ({ page }) => {
  const { standins } = await openBrivanta(page, { view: { lat: 38, lng: -25, zoom: 6 } });
  standins.setFaults({ openMeteoMarine: { gaps: 1 } });
  await page.evaluate(
    (stored) =>
      Object.entries(stored).map(([key, value]) => localStorage.setItem(key, JSON.stringify(value))),
    layers('showWindAgainstCurrent'),
  );
  await page.reload();
  await expect(page.getByText('Wind vs Current: not checked, current unknown')).toBeVisible();
});

test('a boat off a lee shore is warned, and without wind data the watch is reported as off', async ({
  page,
}) => {
  const boat = await launchBoat();
  await openBrivanta(page, {
    view: { lat: 43.19, lng: 5.54, zoom: 13 },
    stored: { 'brivanta-signalk-endpoint': boat.address, ...layers('showLeeShore', 'showOwnShip') },
  });
  const noWatch = page.getByText('No lee-shore watch');
  await expect(noWatch).toBeVisible();
  const sendWithPosition = (values: object) =>
    boat.sendValues({ 'navigation.position': { latitude: 43.19, longitude: 5.54 }, ...values });
  const southerly = { 'environment.wind.speedTrue': 13, 'environment.wind.directionTrue': Math.PI };
  let wind: object = southerly;
  const timer = setInterval(() => sendWithPosition(wind), 1000);
  const critical = page.getByText('CRITICAL — LEE SHORE');
  await expect(critical).toContainText('0.5 NM');
  await expect(noWatch).toBeHidden();
  wind = {};
  await expect(noWatch).toBeVisible();
  await expect(critical).toBeHidden();
  clearInterval(timer);
});
