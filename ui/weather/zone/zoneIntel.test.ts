import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { utcText } from '../../../common/utcTime';
import type { StandInServer } from '../../../tools/standins/server';
import { openPageWithStandins } from '../../../tools/standins/testPage';
import { dailyWinds, type ForecastPoint, hourlyPoints } from '../../core/net/forecastPoint';
import { findZoneById, type OceanZone } from '../../geo/climate/oceanZones';
import { nearbySeaSeekPOIs } from '../../harbours/pilot/nearbyPois';
import { buildOfflineZoneSummary } from './zoneIntel';
import { type ZoneIntelData, zoneSystemPrompt } from './zoneIntelPrompt';

const caribbean = findZoneById('caribbean') as OceanZone;

/** A forecast with these winds, one for each day, or for all its hours. */
function forecast(...winds: (number | readonly number[])[]): ForecastPoint {
  // Gives each wind 24 hours. A list fills the first hours and its first value the rest: `[6, 6,
  // 45, 45, 45]` gives 45 knots in hours 2 to 4 and 6 knots from hour 5 on, so the day has a high
  // maximum but a lower average.
  const speeds = winds.flatMap((wind) =>
    Array.from({ length: 24 }, (_, i) => [wind].flat()[i] ?? [wind].flat()[0]),
  );
  const hourly = {
    time: speeds.map((_, hour) => utcText(Date.UTC(2026, 11, 20, hour))),
    windspeed_10m: speeds as number[],
    winddirection_10m: speeds.map(() => 80),
    windgusts_10m: speeds.map(() => 24.6),
  };
  return {
    lat: 15,
    lng: -70,
    days: dailyWinds(hourly),
    marine: [],
    hours: hourlyPoints(hourly),
    fetchedAt: 0,
  };
}

/**
 * Starts from the real climate of the month, and `values` comes last so that a test can replace
 * any part. The four months score 89, 88, 87 and 86, one more than the summary names.
 */
function intel(month: number, values: Partial<ZoneIntelData> = {}): ZoneIntelData {
  const monthlyData = caribbean.monthlyData.find((data) => data.month === month);
  if (!monthlyData) throw new Error(`no month ${month}`);
  const bestMonthsAnalysis = [1, 2, 3, 4].map((m) => ({ month: m, score: 90 - m }));
  return {
    zone: caribbean,
    monthlyData,
    forecast: null,
    anomalies: [],
    nearbyPOIs: [],
    bestMonthsAnalysis,
    ...values,
  };
}

// The limits are strict: 10→13 differs by just 3 and is stable, while 13.5 is above 13 and counts
// as increasing. In the third case the ends differ by 3, but 45 is far above both, so the peak is
// added. A single day gives no trend.
test.each([
  [[10, 13], 'Wind stable (10→13 kts over 2d).'], // a change of up to 3 knots
  [[10, 12, 13.5], 'Wind increasing (10→14 kts over 3d).'],
  [[9, [6, 6, 45, 45, 45], 6], 'Wind stable (9→6 kts over 3d). Up to 45 kts.'],
  [[18, 10], 'Wind decreasing (18→10 kts over 2d).'],
  [[10], 'No forecast available.'],
])('daily winds of %j knots: %s', (winds, trend) =>
  expect(buildOfflineZoneSummary(intel(1, { forecast: forecast(...winds) }), 'en').recentTrend).toBe(trend),
);

test('the summary names the dangers of the month, and the three best months', () => {
  // Both values lie just above the limits, 5 % for gales and 3 m for waves.
  const rough = { ...intel(9).monthlyData, galesPercent: 5.1, waveHeight: 3.1 };
  expect(buildOfflineZoneSummary(intel(9, { monthlyData: rough }), 'fr')).toMatchObject({
    dangers: [
      'Saison des cyclones (Atlantique N / Caraïbes)',
      'Force 7 ou plus (5,1\u00a0% du temps)',
      'Mer forte (3,1 m)',
    ],
    bestWindow: 'Jan (89), Fév (88), Mar (87)',
    recentTrend: 'Pas de prévisions disponibles.',
  });
  expect(buildOfflineZoneSummary(intel(2), 'en').dangers).toEqual([]);
});

test('the prompt has the known values and leaves out gaps of the forecast', () => {
  // Each odd value tests a gap: the period is null, and a current of 0.05 is not above the limit,
  // so neither may appear. The negative level must keep its own minus sign.
  const sea = {
    date: '2026-12-20',
    waveHeight: 1.8,
    waveHeightMax: 2.2,
    wavePeriod: null,
    swellHeight: 1.1,
    oceanCurrentVelocity: 0.05,
    oceanCurrentDirection: 270,
    seaLevelHeight: -0.2,
  } as ForecastPoint['marine'][number];
  const prompt = zoneSystemPrompt(intel(2, { forecast: { ...forecast(10.4), marine: [sea] } }), 2, 'fr');
  // Compares whole lines, so a period or current left in the sea line would make it fail.
  for (const line of [
    '## Zone: Caribbean',
    'Center: 15°N, 70°W',
    '- Best months: 12, 1, 2, 3, 4',
    '- Month 2: 88/100 ← current',
    '- 2026-12-20: wind up to 10kts (gusts 25kts)',
    '- 2026-12-20: waves 1.8m (max 2.2m), swell 1.1m, sea level -0.2m',
    'IMPORTANT: Answer entirely in French.',
  ])
    expect(prompt.split('\n')).toContain(line);
});

test('the summary counts harbours nearby, and says so if none is known', () => {
  const nearbyPOIs = nearbySeaSeekPOIs(14.43, -60.88, 10, 99); // round Le Marin
  const summary = (values: Partial<ZoneIntelData>) =>
    buildOfflineZoneSummary(intel(1, values), 'en').poisSummary;
  // The number of ports is left open, but exactly one anchorage must be counted apart from them.
  expect(summary({ nearbyPOIs })).toMatch(/^\d+ ports\/marinas and 1 anchorages are known/);
  expect(summary({})).toBe('No harbour is known within 100 NM.');
  expect(zoneSystemPrompt(intel(1, { nearbyPOIs }), 1, 'en')).toMatch(/\*\*marina\*\*: Le Marin \(\d/);
});

let standins: StandInServer;
/**
 * Only the type is taken here. The module itself is imported in `beforeEach`, after the reset.
 */
let store: ReturnType<typeof import('./zoneIntelStore').createZoneIntel>;

beforeEach(async () => {
  vi.resetModules();
  standins = await openPageWithStandins();
  store = (await import('./zoneIntelStore')).createZoneIntel();
});
afterEach(async () => {
  // Puts back the `fetch` that a test may have stubbed, so that the next one does not inherit it.
  vi.unstubAllGlobals();
  await standins.close();
});

test('a briefing is written by the language model', async () => {
  await store.getState().analyze(caribbean, 2, 'en');
  const { phase, data, llmText, offline } = store.getState();
  expect(phase).toBe('done');
  expect(data?.forecast?.days).toHaveLength(7);
  // The reply repeats the question, which shows that the zone and the month reached the model.
  expect(llmText).toContain('Zone intelligence briefing for Caribbean, month 2.');
  expect(offline).toBeNull();
});

test('without a language model and a forecast there is still a summary', async () => {
  standins.setFaults({ all: { status: 503 } });
  await store.getState().analyze(caribbean, 2, 'en');
  // The failed forecast becomes null and the run still ends as `done`, not as `error`.
  expect(store.getState()).toMatchObject({ phase: 'done', llmText: '', data: { forecast: null } });
  expect(store.getState().offline?.recentTrend).toBe('No forecast available.');
});

test('when the model fails half-way, the summary is added to its text', async () => {
  // Kept before stubbing, so that other requests can pass through without the stub calling itself.
  const ask = globalThis.fetch;
  vi.stubGlobal('fetch', (url: string, init?: RequestInit) => {
    if (!String(url).endsWith('/chat/completions')) return ask(url, init);
    // One good piece followed by an error in the same stream: the text has already been shown when
    // the failure arrives.
    const piece = `data: ${JSON.stringify({ choices: [{ delta: { content: 'Steady trades' } }] })}\n`;
    return Promise.resolve(new Response(`${piece}data: {"error":{"message":"out of memory"}}\n`));
  });
  await store.getState().analyze(caribbean, 2, 'en');
  expect(store.getState()).toMatchObject({ phase: 'done', llmText: 'Steady trades' });
  expect(store.getState().offline).not.toBeNull();
});

test('a new briefing cancels the previous one, and so does closing the panel', async () => {
  const first = store.getState().analyze(caribbean, 2, 'en');
  const second = store.getState().analyze(findZoneById('mediterranean') as OceanZone, 7, 'en');
  await Promise.all([first, second]);
  // Both runs have ended here, so a single match proves that the cancelled one wrote no text.
  expect(store.getState().llmText.match(/briefing for/g)).toHaveLength(1);
  expect(store.getState().llmText).toContain('Mediterranean, month 7');

  const last = store.getState().analyze(caribbean, 2, 'en');
  store.getState().clear();
  // Waiting for the cancelled run shows that it does not set a phase or data after `clear`.
  await last;
  expect(store.getState()).toMatchObject({ phase: 'idle', data: null, llmText: '' });
});
