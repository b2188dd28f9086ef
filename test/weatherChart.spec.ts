import { expect, type Locator, test } from '@playwright/test';
import { importForecastFile, openBrivanta, openPanel } from './brivanta';
import { forecastFile, hoursEvery } from './forecastFile';

/** A low of 985 hPa at 50° N 30° W that travels east. Around it the pressure rises by 1.5 hPa a degree. */
const lowFile = () =>
  forecastFile({
    south: 30,
    west: 300,
    rows: 41,
    columns: 61,
    stepDeg: 1,
    forecastHours: hoursEvery(24, 3),
    pressurePa: (lat, lng, hour) => 100 * (985 + 1.5 * Math.hypot(lat - 50, lng - 330 - hour / 4)),
    eastWindMps: 10,
    northWindMps: 0,
  });

test('the low in a forecast file is drawn and described, and a second chart shows it at a later time', async ({
  page,
}) => {
  await openBrivanta(page, {
    view: { lat: 50, lng: -30, zoom: 4 },
    stored: { 'brivanta-overlays': { showIsobars: true, showWindRoses: false } },
  });
  await importForecastFile(page, lowFile(), 3);

  const [main, second] = [0, 1].map((i) => page.locator('.leaflet-container').nth(i)) as [Locator, Locator];
  await expect(main.getByText('L', { exact: true })).toHaveCount(1);
  await expect(main.getByText('H', { exact: true })).toHaveCount(0);
  await expect(await openPanel(page, 'Synoptic Analysis')).toContainText('Low (985 hPa) at 50°N 30°W.');

  await (await openPanel(page, 'Overlays')).getByRole('switch', { name: 'Split View' }).press('Space');
  const compare = await openPanel(page, 'Compare View');
  await compare.getByText('Pressure').click();
  await compare.getByRole('slider').press('End');
  // Both charts have the same middle. In two days the low goes 12 degrees to the east: at zoom 4 by 136.5 pixels.
  const offMiddle = async (chart: Locator) => {
    const [chartBox, markBox] = [
      await chart.boundingBox(),
      await chart.getByText('L', { exact: true }).boundingBox(),
    ];
    return chartBox && markBox
      ? markBox.x + markBox.width / 2 - (chartBox.x + chartBox.width / 2)
      : Number.NaN;
  };
  const apart = async () => (await offMiddle(second)) - (await offMiddle(main));
  await expect.poll(async () => Math.abs((await apart()) - 136.5)).toBeLessThan(2);
});
