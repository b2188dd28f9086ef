import * as v from 'valibot';
import { create } from 'zustand';
import { offerUndo } from '../../core/kit/undo';
import { storedText, storedValue } from '../../core/store/storedValue';
import { polars as texts } from '../texts';
import { BUILTIN_POLARS } from './builtinPolars';
import { basePolarOf, type LearnedPolar, storedLearnedPolar } from './learning/learnedPolar';
import { hasSameSpeeds, type Polar } from './polar';
import { StoredPolar } from './storedPolar';

/** The chosen polar: the name of a built-in one, `custom` or `learned` for the sailor's own ones, or `none`. */
type Choice = 'none' | 'custom' | 'learned' | (string & {});

const storedSelection = storedText('brivanta-selected-polar', v.pipe(v.string(), v.minLength(1)), 'none');
const storedCustomPolar = storedValue<Polar | null>('brivanta-custom-polar', v.nullable(StoredPolar), null);

interface OwnPolars {
  customPolar: Polar | null;
  learnedPolar: LearnedPolar | null;
}

interface PolarSelection extends OwnPolars {
  choice: Choice;
  /** The built-in ones, then the sailor's own. */
  allPolars: readonly Polar[];
  /** Index in `allPolars`; -1 if the boat is planned at a fixed speed. */
  selectedIndex: number;
  /** Index of the learned polar; -1 if there is none. */
  learnedIndex: number;
  selectPolar(index: number): void;
  /** Stores a polar from any source as the sailor's custom one and selects it. Replacing another one can be undone. */
  importOrcPolar(polar: Polar): void;
  /** Reads the learned polar again, after it was written or removed. */
  refreshLearnedPolar(): void;
}

const choicesOf = ({ customPolar, learnedPolar }: OwnPolars): Choice[] => [
  ...BUILTIN_POLARS.map(({ name }) => name),
  ...(customPolar ? ['custom'] : []),
  ...(learnedPolar ? ['learned'] : []),
];

/** Reads the stored choice. Earlier versions stored the index in the list. */
function storedChoice(ownPolars: OwnPolars): Choice {
  const text = storedSelection.read();
  return /^-?\d+$/.test(text) ? (choicesOf(ownPolars)[Number(text)] ?? 'none') : text;
}

const selectionState = (ownPolars: OwnPolars, choice: Choice) => {
  const choices = choicesOf(ownPolars);
  return {
    ...ownPolars,
    choice,
    allPolars: [...BUILTIN_POLARS, ownPolars.customPolar, ownPolars.learnedPolar].filter(
      (polar) => polar !== null,
    ),
    selectedIndex: choices.indexOf(choice),
    learnedIndex: choices.indexOf('learned'),
  };
};

/** All available polars, and the selected one, which routing, timing and performance use. */
export const usePolarSelection = create<PolarSelection>()((set, get) => {
  const ownPolars: OwnPolars = {
    customPolar: storedCustomPolar.read(),
    learnedPolar: storedLearnedPolar.read(),
  };

  function choose(change: Partial<OwnPolars>, choice: Choice) {
    const { customPolar, learnedPolar } = get();
    set(selectionState({ customPolar, learnedPolar, ...change }, choice));
    storedSelection.write(choice);
  }

  return {
    ...selectionState(ownPolars, storedChoice(ownPolars)),
    selectPolar: (index) => choose({}, choicesOf(get())[index] ?? 'none'),
    importOrcPolar(polar) {
      const { customPolar: previous, choice } = get();
      storedCustomPolar.write(polar);
      choose({ customPolar: polar }, 'custom');
      if (!previous || hasSameSpeeds(previous, polar)) return;
      offerUndo({ text: texts.replaced, values: { name: previous.name } }, () => {
        if (get().customPolar !== polar) return false;
        storedCustomPolar.write(previous);
        choose({ customPolar: previous }, choice);
        return true;
      });
    },
    refreshLearnedPolar() {
      const { learnedPolar: previous, choice } = get();
      const learnedPolar = storedLearnedPolar.read();
      if (learnedPolar || choice !== 'learned' || !previous) return choose({ learnedPolar }, choice);
      // The selected learned polar is gone: select the polar that it was learned from.
      choose({ learnedPolar }, 'none');
      get().selectPolar(get().allPolars.findIndex((polar) => hasSameSpeeds(polar, basePolarOf(previous))));
    },
  };
});

/** The selected polar; null if the boat is planned at a fixed speed. */
export const activePolar = ({ allPolars, selectedIndex }: PolarSelection): Polar | null =>
  allPolars[selectedIndex] ?? null;
