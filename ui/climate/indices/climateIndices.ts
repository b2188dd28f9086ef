import * as v from 'valibot';

/** The long swings of sea and air that whole seasons follow. */
export type ClimateIndexId = 'enso' | 'nao';

export interface ClimateIndex {
  id: ClimateIndexId;
  value: number;
  /** The months that the value covers, from 0 for January of year 0. */
  months: readonly [first: number, last: number];
}

export type ClimatePhase = 'positive' | 'negative' | 'neutral';

/** Both offices call it neutral between these. */
const NEUTRAL_BELOW = 0.5;
const STRONG_FROM = 1.5;

export function phaseOf({ value }: Pick<ClimateIndex, 'value'>): ClimatePhase {
  if (Math.abs(value) < NEUTRAL_BELOW) return 'neutral';
  return value > 0 ? 'positive' : 'negative';
}

export const isStrong = ({ value }: Pick<ClimateIndex, 'value'>) => Math.abs(value) >= STRONG_FROM;

/** Offices write -99.9 for an unknown value. */
const BEYOND_ALL = 10;

const LETTERS = 'JFMAMJJASONDJFMAMJJASOND';

/** "SON 2026" or "2026-11". Three months have the year of the middle one. */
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

/** The newest line of an office's table is the last. */
const newestOf = (id: ClimateIndexId, line: RegExp, periodOf: (first: string, second: string) => string) =>
  v.pipe(
    v.string(),
    v.transform((table): ClimateIndex | null => {
      const [, first = '', second = '', value = ''] = [...table.matchAll(line)].at(-1) ?? [];
      const months = monthsOf(periodOf(first, second));
      return months && { id, value: Number(value), months };
    }),
    v.check((index) => index !== null && Math.abs(index.value) < BEYOND_ALL, 'no index'),
  );

/** Lines "SON 2026 1.42". */
export const ElNinoTable = newestOf(
  'enso',
  /^\s*([A-Z]{3})\s+(\d{4})\s+(-?[\d.]+(?:E[+-]\d+)?)\s*$/gm,
  (season, year) => `${season} ${year}`,
);

/** Lines "2026 11 -0.65". */
export const NorthAtlanticTable = newestOf(
  'nao',
  /^\s*(\d{4})\s+(\d{1,2})\s+(-?[\d.]+(?:E[+-]\d+)?)\s*$/gm,
  (year, month) => `${year}-${month.padStart(2, '0')}`,
);

const ID_OF: readonly [name: string, id: ClimateIndexId][] = [
  ['ENSO', 'enso'],
  ['NAO', 'nao'],
];
export const CLIMATE_INDEX_COUNT = ID_OF.length;

const PublishedIndex = v.object({
  index: v.string(),
  value: v.pipe(v.number(), v.gtValue(-BEYOND_ALL), v.ltValue(BEYOND_ALL)),
  period: v.string(),
});

/** The file that an installation publishes. What isn't known here, or no longer kept up, is left out. */
export const ClimateIndicesFile = v.pipe(
  v.object({
    indices: v.array(v.fallback(v.nullable(PublishedIndex), null)),
  }),
  v.transform(({ indices }) =>
    indices.flatMap((published): ClimateIndex[] => {
      const id = ID_OF.find(([name]) => published?.index.startsWith(name))?.[1];
      const months = published && monthsOf(published.period);
      return id && months ? [{ id, value: published.value, months }] : [];
    }),
  ),
);

/** Of each index the one whose months are the latest, the first of equals. */
export const newestIndices = (known: readonly ClimateIndex[]): ClimateIndex[] =>
  ID_OF.flatMap(([, id]) => {
    const [newest] = known.filter((one) => one.id === id).sort((a, b) => b.months[1] - a.months[1]);
    return newest ?? [];
  });
