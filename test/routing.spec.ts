import { expect, type Page, test } from '@playwright/test';
import { DAY_MS } from '../common/utcTime';
import { activeRoute, importForecastFile, openBrivanta, openLegend, openPanel } from './brivanta';
import { forecastFile, hoursEvery } from './forecastFile';

const passage = activeRoute('Biscay', [
  { lat: 48.1, lng: -5.2, name: 'Ushant' },
  { lat: 46.3, lng: -5.8, name: 'Biscay' },
]);

/** Opens the page with the passage as its active route and the first polar. */
const openPassage = (page: Page, stored?: Record<string, unknown>) =>
  openBrivanta(page, {
    view: { lat: 47.2, lng: -5.5, zoom: 8 },
    stored: { ...passage, 'brivanta-selected-polar': '0', ...stored },
  });

test('a passage is routed, its departures are compared, the results survive a restart, and become a new route', async ({
  page,
}) => {
  const { standins } = await openPassage(page, { 'brivanta-selected-polar': undefined });
  const weather = [
    { values: { windKn: 14, gustKn: 18, windFromDeg: 300, pressureHpa: 1020, waveM: 1, waveS: 9 } },
  ];
  standins.setFaults({ openMeteo: { weather }, openMeteoMarine: { weather } });
  await page.getByRole('tab', { name: 'Routes' }).click();
  await page.getByRole('combobox', { name: 'Boat Polars' }).click();
  await page.getByRole('option', { name: 'Generic 40ft Cruiser' }).click();
  await page.getByRole('tab', { name: 'Routing' }).click();
  await page.getByRole('button', { name: 'Compute' }).click();

  const results = page.getByRole('table').first();
  await expect(results).toContainText('Duration');
  await expect(await openLegend(page, 'Routing Legend')).toContainText('Direct route');
  await expect(page.locator('.leaflet-container').getByText(/^ETA:/)).toBeVisible();
  await page.getByRole('tab', { name: 'Departures' }).click();
  await expect(page.getByRole('listitem').filter({ hasText: /UTC.*(GO|CAUTION|WAIT)/ })).toHaveCount(8);
  // By now the trade-offs are computed too, and one of them may have replaced the first result.
  await page.getByRole('tab', { name: 'Results' }).click();
  const duration = await results.getByRole('row', { name: 'Duration' }).textContent();

  await page.getByRole('tab', { name: 'Planner' }).click();
  await page.getByRole('button', { name: 'Add departure' }).click();
  await page.getByRole('button', { name: 'Add departure' }).click();
  await page.getByRole('button', { name: 'Compare Departures' }).click();
  await expect(page.getByText(/^Latest departure in time: /)).toBeVisible();
  await expect(page.getByText(/ early$/)).toBeVisible();
  await expect(page.getByText(/ late$/)).toBeVisible();
  const best = page.getByText(/^Best departure \(balanced\): /);
  const recommended = (await best.textContent()) ?? '';
  await page.getByRole('tab', { name: 'Departures' }).click();
  await expect(best).toHaveText(recommended);
  const leaveThen = page.getByRole('button', { name: 'Leave then' });
  await leaveThen.last().click();
  await expect(page.getByRole('listitem').filter({ hasText: 'Planned' })).toBeVisible();
  const etas = page.locator('.leaflet-container').getByText(/^ETA:/);
  await expect.poll(async () => new Set(await etas.allTextContents()).size).toBe(1); // not that of the best one too
  await page.getByRole('button', { name: 'Undo' }).click();

  await page.reload();
  await page.getByRole('tab', { name: 'Routes' }).click();
  await page.getByRole('tab', { name: 'Routing' }).click();
  await page.getByRole('tab', { name: 'Planner' }).click();
  await expect(page.getByText(/^Latest departure in time: /)).toBeVisible();
  await expect(page.getByRole('button', { name: /^Remove / })).toHaveCount(2);
  await expect(best).toHaveText(recommended);
  await page.getByRole('tab', { name: 'Results' }).click();
  await expect(results.getByRole('row', { name: 'Duration' })).toHaveText(duration ?? '');
  await page.getByRole('button', { name: 'Import as a new route' }).click();
  await expect(results.getByRole('row', { name: 'Duration' })).toHaveText(duration ?? '');
  await page.getByRole('tab', { name: 'Route', exact: true }).click();
  await expect(page.getByRole('button', { name: /^Weather routing — balanced/ })).toBeVisible();
});

test('routing avoids a forbidden zone drawn on the chart, and can be cancelled', async ({ page }) => {
  await openPassage(page, { 'brivanta-overlays': { showBarriers: true } });
  await (await openPanel(page, 'Forbidden zones')).getByRole('button', { name: 'New zone' }).click();
  const chart = page.locator('.leaflet-container');
  // The zone lies across the direct route, which passes through the middle of the chart.
  for (const [x, y] of [
    [350, 400],
    [480, 400],
    [480, 500],
  ] as const) {
    await chart.click({ position: { x, y } });
  }
  await chart.dblclick({ position: { x: 350, y: 500 } });
  await expect(page.getByRole('switch', { name: 'Routes keep out of zone 1' })).toBeChecked();

  await page.getByRole('tab', { name: 'Routes', exact: true }).click();
  await page.getByRole('tab', { name: 'Routing' }).click();
  await page.getByRole('button', { name: 'Compute' }).click();
  await page.getByRole('button', { name: 'Cancel' }).click();
  await page.getByRole('button', { name: 'Compute' }).click();
  await page.getByRole('button', { name: 'Import as a new route' }).click();

  const crossings = await page.evaluate(() => {
    const [zone] = JSON.parse(localStorage.getItem('brivanta-barriers') ?? '[]');
    const routes = JSON.parse(localStorage.getItem('brivanta-saved-routes') ?? '[]');
    const [lats, lngs] = ['lat', 'lng'].map((axis) =>
      zone.points.map((p: Record<string, number>) => p[axis]),
    );
    const isInside = (lat: number, lng: number) =>
      lat > Math.min(...lats) &&
      lat < Math.max(...lats) &&
      lng > Math.min(...lngs) &&
      lng < Math.max(...lngs);
    const inside = ({ waypoints }: { waypoints: { lat: number; lng: number }[] }) =>
      waypoints.slice(1).some((to, i) => {
        const from = waypoints[i] ?? to;
        return Array.from({ length: 201 }, (_, part) => part / 200).some((part) =>
          isInside(from.lat + part * (to.lat - from.lat), from.lng + part * (to.lng - from.lng)),
        );
      });
    return routes.map(inside);
  });
  expect(crossings).toEqual([true, false]); // the drawn route crosses the zone, the new one doesn't
});

/** A forecast file with two days of westerly wind, in metres a second, and without waves. */
function windFile(eastWindMps: (lat: number, lng: number, forecastHour: number) => number | null): Buffer {
  return forecastFile({
    south: 44,
    west: 350,
    rows: 13,
    columns: 15,
    stepDeg: 0.5,
    forecastHours: hoursEvery(6, 9),
    eastWindMps,
    northWindMps(lat, lng, forecastHour) {
      const speed = eastWindMps(lat, lng, forecastHour);
      return speed === null ? null : speed / 8;
    },
  });
}

/** Imports a forecast file and computes the passage with it alone: the forecast services fail. */
async function routeInFile(page: Page, buffer: Buffer, stored?: Record<string, unknown>) {
  const { standins } = await openPassage(page, stored);
  standins.setFaults({ all: { status: 503 } });
  await importForecastFile(page, buffer, 9);
  await page.getByRole('tab', { name: 'Routes' }).click();
  await page.getByRole('tab', { name: 'Routing' }).click();
  await page.getByRole('button', { name: 'Compute' }).click();
}

test('routing avoids areas without wind data, and gives no scores without wave data', async ({ page }) => {
  const isHole = (lat: number, lng: number) => Math.abs(lat - 47) < 0.3 && Math.abs(lng - 354.5) < 0.6;
  await routeInFile(
    page,
    windFile((lat, lng) => (isHole(lat, lng) ? null : 8)),
  );
  await expect(page.getByText('This weather has no wind for part of the sea')).toBeVisible();
  await expect(page.getByText('The weather data include no sea state')).toBeVisible();
  await expect(page.getByRole('row', { name: 'Safety score' })).toHaveText('Safety score----');
  await expect(page.getByRole('row', { name: /^Distance/ })).toHaveText(/^Distance111 NM1[3-9]\d NM$/);
});

test('for a passage after the end of the forecast file the chart shows its time, but no wind', async ({
  page,
}) => {
  const departureMs = (Math.floor(Date.now() / DAY_MS) + 14.5) * DAY_MS; // noon, because the slider rounds to hours
  const [route] = passage['brivanta-saved-routes'];
  const planned = { ...route, plan: { departureMs, speedKn: 6 } };
  await routeInFile(
    page,
    windFile(() => 8),
    { 'brivanta-saved-routes': [planned] },
  );
  const time = page.getByRole('slider', { name: 'Forecast time' });
  const day = new Date(departureMs).toISOString().slice(8, 10);
  await expect(time).toHaveAttribute('aria-valuetext', new RegExp(` ${Number(day)} `));
  await expect(page.getByText(/^The file ends before this time/).last()).toBeVisible();
  await expect(page.locator('.weather-symbol')).toHaveCount(0);
});

test('waiting for a gale to pass is part of the result, and of the harbour’s waypoint in the new route', async ({
  page,
}) => {
  await routeInFile(
    page,
    windFile((lat, _lng, hour) => (lat < 47.2 && hour < 24 ? 25 : 8)),
  );
  const wait = /^Waits .* for bad weather to pass, from .* UTC to .* UTC/;
  await expect(page.getByText(wait)).toBeVisible();
  await expect(page.locator('.leaflet-container').getByText(/^WAIT \d+h$/)).toBeVisible();
  await page.getByRole('button', { name: 'Import as a new route' }).click();
  await page.getByRole('tab', { name: 'Route', exact: true }).click();
  await expect(page.getByText(/^Wait here .* for bad weather to pass/)).toBeVisible();
});
