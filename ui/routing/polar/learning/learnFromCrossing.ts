import { hasSameSpeeds, type Polar } from '../polar';
import { activePolar, usePolarSelection } from '../usePolarSelection';
import { basePolarOf, type LearnedPolar, storedLearnedPolar } from './learnedPolar';
import { type Crossing, learnPolarFromCrossing } from './learnPolar';

/**
 * The polar that the next crossing corrects: the selected one or, if that is the learned polar, the one that it was
 * learned from.
 */
export function polarToCorrect(state: ReturnType<typeof usePolarSelection.getState>): Polar | null {
  const { learnedPolar } = state;
  const polar = activePolar(state);
  return polar && polar === learnedPolar ? basePolarOf(learnedPolar) : polar;
}

/** The learned polar if it is of another boat, and the next crossing would replace it; otherwise null. */
export const recordOfOtherBoat = (learned: LearnedPolar | null, base: Polar) =>
  learned && !hasSameSpeeds(basePolarOf(learned), base) ? learned : null;

/**
 * Updates the stored learned polar with a crossing, or replaces it if it is of another boat. Returns the number of
 * usable entries.
 */
export function learnFromCrossing(crossing: Crossing, base: Polar): number {
  const stored = storedLearnedPolar.read();
  const previous = recordOfOtherBoat(stored, base) ? null : stored;
  const learned = learnPolarFromCrossing(crossing, base, previous, Date.now());
  if (!learned || !storedLearnedPolar.write(learned)) return 0;
  usePolarSelection.getState().refreshLearnedPolar();
  return learned.totalObservations - (previous?.totalObservations ?? 0);
}

/** Removes the learned polar. Returns a function that restores it, and selects it again if it was selected. */
export function resetLearnedPolar(): () => boolean {
  const { learnedPolar, selectedIndex, learnedIndex, refreshLearnedPolar } = usePolarSelection.getState();
  storedLearnedPolar.remove();
  refreshLearnedPolar();
  return () => {
    if (!learnedPolar || storedLearnedPolar.read()) return false;
    storedLearnedPolar.write(learnedPolar);
    refreshLearnedPolar();
    const { learnedIndex: index, selectPolar } = usePolarSelection.getState();
    if (selectedIndex === learnedIndex) selectPolar(index);
    return true;
  };
}
