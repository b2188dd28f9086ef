import * as v from 'valibot';
import { create } from 'zustand';
import { storedText, storedValue } from '../../core/store/storedValue';
import { BUILTIN_POLARS } from './builtinPolars';
import type { Polar } from './polar';
import { parseGridPolar } from './polarText';

const numbers = v.array(v.pipe(v.number(), v.finite()));

/** Both axes rise and every row is as long as the wind axis, else no speed can be looked up. */
const StoredPolar = v.pipe(
  v.looseObject({ name: v.string(), tws: numbers, twa: numbers, speeds: v.array(numbers) }),
  v.check(
    ({ tws, twa, speeds }) =>
      tws.length > 0 &&
      twa.length > 0 &&
      speeds.length === twa.length &&
      speeds.every((row) => row.length === tws.length) &&
      [tws, twa].every((axis) => axis.every((value, i) => i === 0 || value > (axis[i - 1] as number))),
  ),
  v.transform((polar) => polar as Polar),
);

const selected = storedText('brivanta-selected-polar', v.pipe(v.string(), v.regex(/^-?\d+$/)), '-1');
const custom = storedValue<Polar | null>('brivanta-custom-polar', v.nullable(StoredPolar), null);

/** The place of the sailor's own polar, after the built-in ones. */
const CUSTOM_INDEX = BUILTIN_POLARS.length;

interface PolarSelection {
  allPolars: readonly Polar[];
  /** Into the list; -1 for a fixed speed. */
  selectedIndex: number;
  selectPolar(index: number): void;
  /** Reads a grid of speeds and chooses it; null when the text is none. */
  importPolarCsv(text: string, name: string): Polar | null;
  /** Makes it the sailor's own polar, and chooses it. */
  importOrcPolar(polar: Polar): void;
}

const listWith = (own: Polar | null) => (own ? [...BUILTIN_POLARS, own] : BUILTIN_POLARS);

/** The boat that routing, timing and performance reckon with. */
export const usePolarSelection = create<PolarSelection>()((set, get) => ({
  allPolars: listWith(custom.read()),
  selectedIndex: Number(selected.read()),
  selectPolar(selectedIndex) {
    set({ selectedIndex });
    selected.write(String(selectedIndex));
  },
  importPolarCsv(text, name) {
    const polar = parseGridPolar(text, name);
    if (polar) get().importOrcPolar(polar);
    return polar;
  },
  importOrcPolar(polar) {
    set({ allPolars: listWith(polar) });
    custom.write(polar);
    get().selectPolar(CUSTOM_INDEX);
  },
}));

export const activePolar = ({ allPolars, selectedIndex }: PolarSelection): Polar | null =>
  allPolars[selectedIndex] ?? null;
