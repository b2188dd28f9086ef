/*
 * Finds the FAO fishing area at a position by going through a fixed list of boxes. An `FaoArea` is
 * itself a `Box`, so it can be searched for species without conversion. The atlas uses it as a
 * choice of its own and as the last resort when a smaller area has hardly any animals.
 */
import type { Box } from '../../../common/sphere';
import { boxContains } from '../../../common/sphere';
import type { Text } from '../../core/i18n/texts';

export interface FaoArea extends Box {
  code: string;
  name: Text;
}

/**
 * Keeps `east` at or above `west` by adding 360° to boxes that cross 180°: area 61 runs from 115
 * to -175, which becomes 185. Code that subtracts the two, such as `widenAtlasBox`, relies on
 * this.
 */
const area = (code: string, name: Text, [south, north, west, east]: readonly number[]): FaoArea => ({
  code,
  name,
  south: south ?? 0,
  north: north ?? 0,
  west: west ?? 0,
  east: (east ?? 0) < (west ?? 0) ? (east ?? 0) + 360 : (east ?? 0),
});

/** The major fishing areas of the Food and Agriculture Organization, as boxes. Where they overlap, the first one counts. */
export const FAO_FISHING_AREAS: readonly FaoArea[] = [
  area('18', ['Arctic Sea', 'Mer Arctique'], [66, 90, -180, 180]),
  area('21', ['Atlantic, Northwest', 'Atlantique Nord-Ouest'], [35, 78.5, -82, -42]),
  area('27', ['Atlantic, Northeast', 'Atlantique Nord-Est'], [36, 90, -42, 68.5]),
  area('31', ['Atlantic, Western Central', 'Atlantique Centre-Ouest'], [5, 35, -100, -40]),
  area('34', ['Atlantic, Eastern Central', 'Atlantique Centre-Est'], [6, 36, -40, 20]),
  area('37', ['Mediterranean and Black Sea', 'Méditerranée et mer Noire'], [30, 47.5, -6, 42]),
  area('41', ['Atlantic, Southwest', 'Atlantique Sud-Ouest'], [-60, 5, -70, -20]),
  area('47', ['Atlantic, Southeast', 'Atlantique Sud-Est'], [-50, 6, -20, 30]),
  area('48', ['Atlantic, Antarctic', 'Atlantique, Antarctique'], [-90, -50, -70, 30]),
  area('51', ['Indian Ocean, Western', 'Océan Indien Ouest'], [-45, 30, 20, 80]),
  area('57', ['Indian Ocean, Eastern', 'Océan Indien Est'], [-55, 24, 77, 150]),
  area('58', ['Indian Ocean, Antarctic', 'Océan Indien, Antarctique'], [-90, -45, 30, 150]),
  area('61', ['Pacific, Northwest', 'Pacifique Nord-Ouest'], [20, 65, 115, -175]),
  area('67', ['Pacific, Northeast', 'Pacifique Nord-Est'], [40, 70, -175, -105]),
  area('71', ['Pacific, Western Central', 'Pacifique Centre-Ouest'], [-25, 25, 100, -175]),
  area('77', ['Pacific, Eastern Central', 'Pacifique Centre-Est'], [5, 40, -175, -77]),
  area('81', ['Pacific, Southwest', 'Pacifique Sud-Ouest'], [-60, -25, 140, -105]),
  area('87', ['Pacific, Southeast', 'Pacifique Sud-Est'], [-60, 5, -120, -70]),
  area('88', ['Pacific, Antarctic', 'Pacifique, Antarctique'], [-90, -60, 150, -70]),
];

/**
 * The order of the list matters: 0° N 78° E lies in both 51 and 57, and gets 51. Null where no box
 * reaches, as at 50° N 90° E.
 */
export const faoAreaAt = (lat: number, lng: number): FaoArea | null =>
  FAO_FISHING_AREAS.find((candidate) => boxContains(candidate, lat, lng)) ?? null;
