import { create } from 'zustand';
import type { Text } from '../i18n/texts';

type Watches = Readonly<Record<string, Text | null>>;

/** What watches over the real boat now. No demonstration may take the boat's place meanwhile. */
export const useActiveWatches = create<Watches>()(() => ({}));

/** Names a watch; null when it has ended. */
export function setActiveWatch(id: string, name: Text | null) {
  if ((useActiveWatches.getState()[id] ?? null) !== name) useActiveWatches.setState({ [id]: name });
}

/** The name of one that is on. */
export const firstActiveWatch = (watches: Watches): Text | null =>
  Object.values(watches).find((name) => name !== null) ?? null;

/** What else has to go on when the program dies: a log that is recorded. A demonstration only interrupts it. */
export const useRecordings = create<Watches>()(() => ({}));

/** The names of all that ends with the program. */
export const activeWatchesAndRecordings = (): Text[] =>
  Object.values({ ...useActiveWatches.getState(), ...useRecordings.getState() }).filter(
    (name) => name !== null,
  );
