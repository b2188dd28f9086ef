import * as v from 'valibot';

/** El Niño–Southern Oscillation, and North Atlantic Oscillation. */
export type ClimateIndexId = 'enso' | 'nao';

export interface ClimateIndex {
  id: ClimateIndexId;
  value: number;
  /** The months that the value covers, numbered from January of year 0. */
  months: readonly [first: number, last: number];
}

export type ClimatePhase = 'positive' | 'negative' | 'neutral';

/** Minimum absolute value of a positive or negative phase. With smaller ones the phase is neutral. */
const NEUTRAL_BELOW = 0.5;
const STRONG_FROM = 1.5;

export function phaseOf({ value }: Pick<ClimateIndex, 'value'>): ClimatePhase {
  if (Math.abs(value) < NEUTRAL_BELOW) return 'neutral';
  return value > 0 ? 'positive' : 'negative';
}

export const isStrong = ({ value }: Pick<ClimateIndex, 'value'>) => Math.abs(value) >= STRONG_FROM;

/** Limit for the absolute value of an index. The weather offices write -99.9 for an unknown one. */
const MAX_VALUE = 10;

/** Initials of the months of two years, in which a season such as "NDJ" is looked up. */
const LETTERS = 'JFMAMJJASONDJFMAMJJASOND';

/** Reads "SON 2026" or "2026-11". The year of a season is that of its middle month. */
export function monthsOf(period: string): ClimateIndex['months'] | null {
  const [, letters = '', seasonYear] = /^([A-Z]{3}) (\d{4})$/.exec(period) ?? [];
  const first = letters ? LETTERS.indexOf(letters) : -1;
  if (first >= 0) {
    const middle = 12 * Number(seasonYear) + ((first + 1) % 12);
    return [middle - 1, middle + 1];
  }
  const [, year, month] = /^(\d{4})-(\d\d)$/.exec(period) ?? [];
  if (!year || Number(month) < 1 || Number(month) > 12) return null;
  const only = 12 * Number(year) + Number(month) - 1;
  return [only, only];
}

/** Schema that reads the last line, which is the newest, of an office's table. */
const lastLineOf = (id: ClimateIndexId, line: RegExp, periodOf: (first: string, second: string) => string) =>
  v.pipe(
    v.string(),
    v.transform((table): ClimateIndex | null => {
      const [, first = '', second = '', value = ''] = [...table.matchAll(line)].at(-1) ?? [];
      const months = monthsOf(periodOf(first, second));
      return months && { id, value: Number(value), months };
    }),
    v.check((index) => index !== null && Math.abs(index.value) < MAX_VALUE, 'no index'),
  );

/** Lines "SON 2026 1.42". */
export const ElNinoTable = lastLineOf(
  'enso',
  /^[ \t]*([A-Z]{3})[ \t]+(\d{4})[ \t]+(-?[\d.]+(?:E[+-]\d+)?)[ \t]*$/gm,
  (season, year) => `${season} ${year}`,
);

/** Lines "2026 11 -0.65". */
export const NorthAtlanticTable = lastLineOf(
  'nao',
  /^[ \t]*(\d{4})[ \t]+(\d{1,2})[ \t]+(-?[\d.]+(?:E[+-]\d+)?)[ \t]*$/gm,
  (year, month) => `${year}-${month.padStart(2, '0')}`,
);

const IDS_BY_NAME: readonly [name: string, id: ClimateIndexId][] = [
  ['ENSO', 'enso'],
  ['NAO', 'nao'],
];
export const CLIMATE_INDEX_COUNT = IDS_BY_NAME.length;

const PublishedIndex = v.object({
  index: v.string(),
  value: v.pipe(v.number(), v.gtValue(-MAX_VALUE), v.ltValue(MAX_VALUE)),
  period: v.string(),
});

/**
 * Schema of `climate-indices/current.json`, an optional file of this installation. Damaged values and other indices are
 * left out.
 */
export const ClimateIndicesFile = v.pipe(
  v.object({
    indices: v.array(v.fallback(v.nullable(PublishedIndex), null)),
  }),
  v.transform(({ indices }) =>
    indices.flatMap((published): ClimateIndex[] => {
      const id = IDS_BY_NAME.find(([name]) => published?.index.startsWith(name))?.[1];
      const months = published && monthsOf(published.period);
      return id && months ? [{ id, value: published.value, months }] : [];
    }),
  ),
);

/** The latest value of each index. If two have the same last month, the first one. */
export const newestIndices = (indices: readonly ClimateIndex[]): ClimateIndex[] =>
  IDS_BY_NAME.flatMap(([, id]) => {
    const [newest] = indices.filter((index) => index.id === id).sort((a, b) => b.months[1] - a.months[1]);
    return newest ?? [];
  });
