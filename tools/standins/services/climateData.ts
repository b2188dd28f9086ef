/*
 * Builds climate files as JSON when they are requested: seasonal forecasts, marine heatwaves with
 * an outlook, and climate indices. Forecasts and heatwaves take their values from one wave
 * function over a coarse grid, so they are smooth and repeatable without stored data. Dates derive
 * from the current month in UTC, so the answers stay the same within a month and move on with the
 * next.
 */
import { isLand } from '../coast';
import type { StandIn } from '../standin';

// Stand-in for a server that publishes climate data.

/** Grid points, 10° apart. The real grids are finer. */
const PLACES = Array.from({ length: 17 }, (_, row) => 80 - 10 * row).flatMap((lat) =>
  Array.from({ length: 36 }, (_, column) => ({ lat, lng: 10 * column - 180 })),
);
const placesAtSea = () => PLACES.filter(({ lat, lng }) => !isLand(lat, lng));

/**
 * `anomaly` is the largest deviation, reached where the wave is 1 or -1. The keys also decide
 * which variables the manifest lists and which forecasts are served.
 */
const UNITS: Readonly<Record<string, { unit: string; anomaly: number; clim: number }>> = {
  wind: { unit: 'kt', anomaly: 4, clim: 14 },
  sst: { unit: '°C', anomaly: 1.5, clim: 18 },
  mslp: { unit: 'hPa', anomaly: 3, clim: 1013 },
};
const CATEGORIES = { 1: 'Moderate', 2: 'Strong', 3: 'Severe', 4: 'Extreme' };

const monthAfter = (issue: string, months: number) => {
  const [year = 0, month = 0] = issue.split('-').map(Number);
  // `Date.UTC` counts months from 0 and carries over the year: November plus 3 gives index 13,
  // which is February of the next year, and January minus 1 gives December of the year before. Day
  // 1 exists in every month, so no date spills over.
  return new Date(Date.UTC(year, month - 1 + months, 1)).toISOString().slice(0, 7);
};
/** The current month, so that the data are never out of date. */
const newestIssue = () => new Date().toISOString().slice(0, 7);
const generatedAt = () => `${newestIssue()}-01T06:00:00+00:00`;

/** A smooth pattern from -1 to 1, in patches of some thousand miles that move from month to month. */
const wave = (lat: number, lng: number, month: number) =>
  Math.sin((lng + 20 * month) / 25) * Math.cos(lat / 18);

function forecast(issue: string, variable: string) {
  const { unit = '', anomaly = 0, clim = 0 } = UNITS[variable] ?? {};
  const [issueYear, issueMonth] = issue.split('-').map(Number);
  const months = Array.from({ length: 6 }, (_, i) => {
    // The issue's own month isn't forecast: the first target is the month after it.
    const targetLabel = monthAfter(issue, i + 1);
    const [targetYear, targetMonth] = targetLabel.split('-').map(Number);
    const cells = (variable === 'sst' ? placesAtSea() : PLACES).map(({ lat, lng }) => {
      // Depends on the lead time and not on the issue, so different issues have the same cells
      // under different target months.
      const strength = wave(lat, lng, i);
      // Weak deviations count as normal (0), others as below (-1) or above (1). A strength of -0.6
      // for wind gives an anomaly of -2.4, tercile -1 and probability 0.7. The probability stays
      // between 0.4 and 0.9.
      const tercile = Math.abs(strength) < 0.3 ? 0 : Math.sign(strength);
      const probability = Number((0.4 + Math.abs(strength) / 2).toFixed(3));
      return { lat, lng, anomaly: Number((anomaly * strength).toFixed(2)), tercile, probability, clim };
    });
    return { leadtime: i + 1, targetYear, targetMonth, targetLabel, cellCount: cells.length, cells };
  });
  const meta = {
    model: 'Stand-in (no forecast)',
    dataset: 'seasonal-monthly-single-levels',
    variable,
    unitAnomaly: unit,
    unitClim: unit,
    issueYear,
    issueMonth,
    issueLabel: issue,
    climatology: '1991-2020 hindcast',
    generatedAt: generatedAt(),
    version: 2,
  };
  return { meta, months };
}

const hotCells = (month: number) =>
  placesAtSea().flatMap(({ lat, lng }) => {
    // Categories begin above 0.2, 0.4, 0.6 and 0.8 of the wave: 0.5 gives ceil(2.5) - 1 = 2, and
    // the maximum of 1 gives 4, the last one with a label. Lower values give 0 or less, and the
    // cell is left out.
    const category = Math.ceil(5 * wave(lat, lng, month)) - 1;
    return category > 0 ? [{ lat, lng, category }] : [];
  });

function heatwaves() {
  const cells = hotCells(0).map((cell) => ({ ...cell, sst: 20 + cell.category, anomaly: cell.category }));
  // Every cell becomes an event of its own, whose bounds are the cell's 10° square. The ids are
  // numbered in grid order before the events are sorted by category, so they don't follow the
  // final order.
  const events = cells.map(({ lat, lng, category }, i) => ({
    id: `mhw-${String(i + 1).padStart(4, '0')}`,
    bounds: { south: lat - 5, north: lat + 5, west: lng - 5, east: lng + 5 },
    centerLat: lat,
    centerLng: lng,
    maxCategory: category,
    meanCategory: category,
    cellCount: 1,
    approxAreaKm2: 1_000_000,
  }));
  const meta = {
    source: 'Stand-in (no observation)',
    dataset: 'NOAA_DHW',
    date: `${newestIssue()}-01`,
    gridDeg: 10,
    categoryLabels: CATEGORIES,
    generatedAt: generatedAt(),
    version: 2,
  };
  return { meta, events: events.sort((a, b) => b.maxCategory - a.maxCategory), cells };
}

function outlook() {
  const anchor = Date.parse(`${newestIssue()}-01`);
  const weeks = Array.from({ length: 12 }, (_, i) => {
    // A week counts as a quarter of a month, which moves the pattern 5° to the west. Week 1 has
    // the same cells as the current heatwaves; week 5 has them as they are one month on.
    const cells = hotCells(i / 4);
    const targetDate = new Date(anchor + 7 * (i + 1) * 86_400_000).toISOString().slice(0, 10);
    return { leadWeek: i + 1, targetDate, cellCount: cells.length, cells };
  });
  const meta = {
    source: 'Stand-in (no forecast)',
    anchor: `${newestIssue()}-01`,
    horizonWeeks: 12,
    gridDeg: 10,
    categoryLabels: CATEGORIES,
    generatedAt: generatedAt(),
    version: 2,
  };
  return { meta, weeks };
}

const indices = () => ({
  meta: { generatedAt: generatedAt(), version: 1 },
  indices: [
    { index: 'ENSO (ONI)', state: 'neutral', label: 'Neutral (0.1)', value: 0.1 },
    { index: 'NAO', state: 'negative-moderate', label: 'Moderate negative (-0.65)', value: -0.65 },
  ].map((index) => ({
    ...index,
    period: newestIssue(),
    source: 'Stand-in',
    sourceUrl: 'https://example.test/',
  })),
});

/** Synthetic climate data in the published format. */
export const climateData: StandIn = {
  answer({ path }) {
    const [, issue = '', variable = ''] = /^\/seasonal\/(\d{4}-\d\d)-(\w+)\.json$/.exec(path) ?? [];
    // Other paths leave `variable` empty, which has no entry in `UNITS`, and go on to the fixed
    // files below.
    if (UNITS[variable]) return { body: forecast(issue, variable) };
    const latest = newestIssue();
    const issues = [latest, monthAfter(latest, -1), monthAfter(latest, -2)];
    // Functions, so that only the requested file is computed.
    const files: Record<string, () => object> = {
      '/seasonal/manifest.json': () => ({
        latest,
        issues,
        variables: Object.keys(UNITS),
        updatedAt: generatedAt(),
      }),
      '/mhw/current.json': heatwaves,
      '/mhw/outlook.json': outlook,
      '/climate-indices/current.json': indices,
    };
    const body = files[path]?.();
    return body ? { body } : { status: 404, body: 'Not found' };
  },
};
