import { isSameBoat, type Polar } from '../polar';
import { activePolar, usePolarSelection } from '../usePolarSelection';
import { basePolarOf, type LearnedPolar, storedLearnedPolar } from './learnedPolar';
import { type Crossing, learnPolarFromCrossing } from './learnPolar';

/** The polar that a crossing would correct: the chosen one, or what a learned one was begun from. */
export function polarToCorrect(state: ReturnType<typeof usePolarSelection.getState>): Polar | null {
  const { learnedPolar } = state;
  const polar = activePolar(state);
  return polar && polar === learnedPolar ? basePolarOf(learnedPolar) : polar;
}

/** The record that such a crossing would replace, because it was learned for another boat. */
export const recordOfAnother = (learned: LearnedPolar | null, base: Polar) =>
  learned && !isSameBoat(basePolarOf(learned), base) ? learned : null;

/** Returns how many of the entries counted. The record of another boat gives way. */
export function learnFromCrossing(crossing: Crossing, base: Polar): number {
  const stored = storedLearnedPolar.read();
  const previous = recordOfAnother(stored, base) ? null : stored;
  const learned = learnPolarFromCrossing(crossing, base, previous, Date.now());
  if (!learned || !storedLearnedPolar.write(learned)) return 0;
  usePolarSelection.getState().refreshLearnedPolar();
  return learned.totalObservations - (previous?.totalObservations ?? 0);
}

/** Returns a function that brings it back, and its choice with it. */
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
