import { create } from 'zustand';
import type { LatLng } from '../../../common/sphere';
import type { Text } from '../../core/i18n/texts';
import type { DangerZone, ShelterCandidate } from './shelters';

interface ShelterSearch {
  /** "idle" while no danger is known to lie ahead. */
  status: 'idle' | 'searching' | 'ready' | 'error';
  danger: DangerZone | null;
  /** The best first. While a search runs, those of the last one. */
  candidates: readonly ShelterCandidate[];
  /** So far off the route they were searched for: farther where none is near. */
  corridorNm: number;
  /** The sailor's choice; the best one without it. */
  selectedId: string | null;
  /** Put away by the sailor, until another danger comes. */
  isDismissed: boolean;
  /** The route of the demonstration, with names; null while it is the sailor's own. */
  demonstration: readonly (LatLng & { name: Text })[] | null;
}

export const NO_DANGER: ShelterSearch = {
  status: 'idle',
  danger: null,
  candidates: [],
  corridorNm: 0,
  selectedId: null,
  isDismissed: false,
  demonstration: null,
};

/** Where the boat can run to from the danger ahead. `followShelters` searches. */
export const useShelterSearch = create<ShelterSearch>()(() => NO_DANGER);

export const selectShelter = (selectedId: string | null) => useShelterSearch.setState({ selectedId });

export const selectedShelter = ({ candidates, selectedId }: ShelterSearch): ShelterCandidate | null =>
  candidates.find(({ id }) => id === selectedId) ?? null;

/** A gale on the way of the sailor's own boat, and what to do about it stands in the tab. */
export const hasDangerAhead = ({ danger, isDismissed, demonstration }: ShelterSearch) =>
  danger?.alert.severity === 'danger' && !isDismissed && demonstration === null;
