import { create } from 'zustand';
import type { LatLngPair } from '../../../common/sphere';
import type { Text } from '../../core/i18n/texts';
import type { Place } from '../../core/map/places/place';
import { type ClimateIndex, phaseOf } from './climateIndices';
import { indices as texts } from './indicesTexts';

/** The climate index whose region is shown on the chart. */
export const useClimateZone = create<{ shownIndex: ClimateIndex | null }>()(() => ({ shownIndex: null }));

export interface ClimateZonePlace extends Place {
  title: Text;
}

/** The Niño 3.4 region of the Pacific, whose water temperature shows El Niño and La Niña. */
const NINO_34: readonly LatLngPair[] = [
  [-5, -170],
  [5, -170],
  [5, -120],
  [-5, -120],
  [-5, -170],
];

const AREA_KINDS = { positive: 'warm', negative: 'cool', neutral: 'usual' } as const;
const PRESSURE_KINDS = { positive: 'high', negative: 'low', neutral: 'usual' } as const;

/** The places in which an index is measured. The phase of the index sets their kind, and so their colour. */
export function climateZonePlaces(index: ClimateIndex): ClimateZonePlace[] {
  const phase = phaseOf(index);
  if (index.id === 'enso') {
    const kind = AREA_KINDS[phase];
    return [{ id: 'nino34', name: '', title: texts.ninoZone, kind, lat: 0, lng: -145, area: [NINO_34] }];
  }
  const kind = PRESSURE_KINDS[phase];
  return [
    { id: 'azores', name: '', title: texts.azores, kind, lat: 38, lng: -28 },
    { id: 'iceland', name: '', title: texts.iceland, kind, lat: 65, lng: -18 },
  ];
}
