import * as v from 'valibot';
import { create } from 'zustand';
import { offerUndo } from '../../core/kit/undo';
import { storedText, storedValue } from '../../core/store/storedValue';
import { polars as texts } from '../texts';
import { BUILTIN_POLARS } from './builtinPolars';
import { basePolarOf, type LearnedPolar, storedLearnedPolar } from './learning/learnedPolar';
import { isSameBoat, type Polar } from './polar';
import { StoredPolar } from './storedPolar';

/** A built-in polar's name, or which of the sailor's own it is. */
type Choice = 'none' | 'custom' | 'learned' | (string & {});

const selected = storedText('brivanta-selected-polar', v.pipe(v.string(), v.minLength(1)), 'none');
const custom = storedValue<Polar | null>('brivanta-custom-polar', v.nullable(StoredPolar), null);

interface OwnPolars {
  customPolar: Polar | null;
  learnedPolar: LearnedPolar | null;
}

interface PolarSelection extends OwnPolars {
  choice: Choice;
  /** The built-in ones, then the sailor's own. */
  allPolars: readonly Polar[];
  /** Into the list; -1 for a fixed speed. */
  selectedIndex: number;
  /** -1 while nothing is learned. */
  learnedIndex: number;
  selectPolar(index: number): void;
  /** Makes it the sailor's own polar, and chooses it. */
  importOrcPolar(polar: Polar): void;
  /** After the learned polar was written or removed. */
  refreshLearnedPolar(): void;
}

const choicesOf = ({ customPolar, learnedPolar }: OwnPolars): Choice[] => [
  ...BUILTIN_POLARS.map(({ name }) => name),
  ...(customPolar ? ['custom'] : []),
  ...(learnedPolar ? ['learned'] : []),
];

/** Earlier versions stored the place in the list. */
function storedChoice(own: OwnPolars): Choice {
  const text = selected.read();
  return /^-?\d+$/.test(text) ? (choicesOf(own)[Number(text)] ?? 'none') : text;
}

const listed = (own: OwnPolars, choice: Choice) => {
  const choices = choicesOf(own);
  return {
    ...own,
    choice,
    allPolars: [...BUILTIN_POLARS, own.customPolar, own.learnedPolar].filter((polar) => polar !== null),
    selectedIndex: choices.indexOf(choice),
    learnedIndex: choices.indexOf('learned'),
  };
};

/** The boat that routing, timing and performance reckon with. */
export const usePolarSelection = create<PolarSelection>()((set, get) => {
  const own: OwnPolars = { customPolar: custom.read(), learnedPolar: storedLearnedPolar.read() };

  function choose(change: Partial<OwnPolars>, choice: Choice) {
    const { customPolar, learnedPolar } = get();
    set(listed({ customPolar, learnedPolar, ...change }, choice));
    selected.write(choice);
  }

  return {
    ...listed(own, storedChoice(own)),
    selectPolar: (index) => choose({}, choicesOf(get())[index] ?? 'none'),
    importOrcPolar(polar) {
      const { customPolar: former, choice } = get();
      custom.write(polar);
      choose({ customPolar: polar }, 'custom');
      if (!former || isSameBoat(former, polar)) return;
      offerUndo({ text: texts.replaced, values: { name: former.name } }, () => {
        if (get().customPolar !== polar) return false;
        custom.write(former);
        choose({ customPolar: former }, choice);
        return true;
      });
    },
    refreshLearnedPolar() {
      const { learnedPolar: former, choice } = get();
      const learnedPolar = storedLearnedPolar.read();
      if (learnedPolar || choice !== 'learned' || !former) return choose({ learnedPolar }, choice);
      // The boat that it had been learned from takes its place.
      choose({ learnedPolar }, 'none');
      get().selectPolar(get().allPolars.findIndex((polar) => isSameBoat(polar, basePolarOf(former))));
    },
  };
});

export const activePolar = ({ allPolars, selectedIndex }: PolarSelection): Polar | null =>
  allPolars[selectedIndex] ?? null;
