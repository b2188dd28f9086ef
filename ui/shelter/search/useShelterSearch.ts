import { create } from 'zustand';
import type { LatLng } from '../../../common/sphere';
import type { Text } from '../../core/i18n/texts';
import type { DangerZone, ShelterCandidate } from './shelters';
import type { KnownBy } from './situation';

interface ShelterSearch {
  /** "idle" while nobody needs shelters: there is no danger ahead, or the sailor has dismissed it, and the tab isn't open. */
  status: 'idle' | 'searching' | 'ready' | 'error';
  danger: DangerZone | null;
  /** How it is known where the ways to the shelters begin. */
  knownBy: KnownBy;
  /** The best first. A running search replaces them as soon as it has results. */
  candidates: readonly ShelterCandidate[];
  /** Distance from the route within which shelters were searched for. */
  corridorNm: number;
  /** Chosen by the sailor; otherwise the shelter that the boat is on her way to, or else the best one. */
  selectedId: string | null;
  /** Whether the sailor has chosen it. */
  isChosen: boolean;
  /** The sailor has dismissed the danger. Set to false when it becomes worse or there is another one. */
  isDismissed: boolean;
  /** The simulated route of the demonstration; null while it isn't running. */
  demonstration: readonly (LatLng & { name: Text })[] | null;
}

export const NO_DANGER: ShelterSearch = {
  status: 'idle',
  danger: null,
  knownBy: 'fix',
  candidates: [],
  corridorNm: 0,
  selectedId: null,
  isChosen: false,
  isDismissed: false,
  demonstration: null,
};

/** The danger ahead and the shelters from it. Kept up to date by `followShelters`. */
export const useShelterSearch = create<ShelterSearch>()(() => NO_DANGER);

export const selectShelter = (selectedId: string | null) =>
  useShelterSearch.setState({ selectedId, isChosen: true });

export const selectedShelter = ({ candidates, selectedId }: ShelterSearch): ShelterCandidate | null =>
  candidates.find(({ id }) => id === selectedId) ?? null;

/** Whether the tab shows an alarm: for a real danger that hasn't been dismissed. */
export const hasDangerAhead = ({ danger, isDismissed, demonstration }: ShelterSearch) =>
  danger?.alert.severity === 'danger' && !isDismissed && demonstration === null;
