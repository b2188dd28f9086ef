import { createOfficialLogEntry, OFFICIAL_LOG_WATCH_IDS } from '../../logbook/official/officialLog';
import { loadOfficialLogSessions, replacePlannedWatches } from '../../logbook/official/officialLogStore';
import type { WatchSlot } from './watchSlots';
import type { WatchCrewMember } from './watchSystem';

/** The names of a watch's crew; "?" for somebody who was removed. */
export const crewNames = ({ crewIds }: Pick<WatchSlot, 'crewIds'>, crew: readonly WatchCrewMember[]) =>
  crewIds.map((id) => crew.find((member) => member.id === id)?.name ?? '?');

/**
 * Updates the planned watches in the official log's open voyage. Returns how many it then has, "closed" if no voyage is open,
 * and null if nothing was saved.
 */
export async function exportWatchesToOfficialLog(
  slots: readonly WatchSlot[],
  crew: readonly WatchCrewMember[],
): Promise<number | 'closed' | null> {
  const openVoyage = (await loadOfficialLogSessions()).find(({ arrivalPort }) => !arrivalPort);
  if (!openVoyage) return 'closed';
  const entries = slots.map((slot, i) => {
    const names = crewNames(slot, crew);
    return {
      ...createOfficialLogEntry(slot.startTime, slot.place?.lat ?? null, slot.place?.lng ?? null),
      watch: OFFICIAL_LOG_WATCH_IDS[i % OFFICIAL_LOG_WATCH_IDS.length] ?? null,
      watchLeader: names[0] ?? '',
      event: 'watch-change' as const,
      notes: names.join(', '),
      sailPlan: 'other' as const,
      isPlanned: true,
    };
  });
  return replacePlannedWatches(openVoyage.id, entries, Date.now());
}
