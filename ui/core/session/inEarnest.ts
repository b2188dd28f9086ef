import { create } from 'zustand';
import type { Text } from '../i18n/texts';

type Watches = Readonly<Record<string, Text | null>>;

/** What watches over the real boat now. No demonstration may take the boat's place meanwhile. */
export const useInEarnest = create<Watches>()(() => ({}));

/** Names a watch; null when it has ended. */
export function setInEarnest(id: string, name: Text | null) {
  if ((useInEarnest.getState()[id] ?? null) !== name) useInEarnest.setState({ [id]: name });
}

/** The name of one that is on. */
export const watchInEarnest = (watches: Watches): Text | null =>
  Object.values(watches).find((name) => name !== null) ?? null;

/** What else has to go on when the program dies: a log that is recorded. A demonstration only interrupts it. */
export const useRecordings = create<Watches>()(() => ({}));

/** The names of all that ends with the program. */
export const watchesOn = (): Text[] =>
  Object.values({ ...useInEarnest.getState(), ...useRecordings.getState() }).filter((name) => name !== null);
