import { create } from 'zustand';
import type { Text } from '../i18n/texts';

/** Names of watches or recordings by id; null for one that has ended. */
type Watches = Readonly<Record<string, Text | null>>;

/** The alarms that guard the real boat now, such as an anchor watch. No simulation can start while there are any. */
export const useActiveWatches = create<Watches>()(() => ({}));

/** Registers a watch under its name, or ends it with null. */
export function setActiveWatch(id: string, name: Text | null) {
  if ((useActiveWatches.getState()[id] ?? null) !== name) useActiveWatches.setState({ [id]: name });
}

/** The name of an active watch; null without one. */
export const firstActiveWatch = (watches: Watches): Text | null =>
  Object.values(watches).find((name) => name !== null) ?? null;

/** Recordings under way, such as the automatic log. The program restarts for them after a crash, but a simulation may start. */
export const useRecordings = create<Watches>()(() => ({}));

/** The names of everything that quitting the program would interrupt. */
export const activeWatchesAndRecordings = (): Text[] =>
  Object.values({ ...useActiveWatches.getState(), ...useRecordings.getState() }).filter(
    (name) => name !== null,
  );
