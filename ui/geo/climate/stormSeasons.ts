import { boxContains } from '../../../common/sphere';
import type { Text } from '../../core/i18n/texts';

export interface CycloneBasin {
  name: string;
  french: string;
  latMin: number;
  latMax: number;
  lngMin: number;
  /** Above 180 where the basin crosses the date line. */
  lngMax: number;
  /** The months of its season, 1 to 12. */
  months: number[];
}

const JUNE_TO_NOVEMBER = [6, 7, 8, 9, 10, 11];
const SOUTHERN_SUMMER = [11, 12, 1, 2, 3, 4];

/** The basins of tropical cyclones, some in two boxes, and their seasons. Where two overlap, the first one in season counts. */
export const CYCLONE_BASINS: CycloneBasin[] = [
  {
    name: 'N Atlantic / Caribbean',
    french: 'Atlantique N / Caraïbes',
    latMin: 5,
    latMax: 35,
    lngMin: -100,
    lngMax: -15,
    months: JUNE_TO_NOVEMBER,
  },
  // Along the Gulf Stream hurricanes keep their strength as far as Nova Scotia.
  {
    name: 'N Atlantic / Caribbean',
    french: 'Atlantique N / Caraïbes',
    latMin: 35,
    latMax: 45,
    lngMin: -100,
    lngMax: -50,
    months: JUNE_TO_NOVEMBER,
  },
  {
    name: 'E Pacific',
    french: 'Pacifique E',
    latMin: 5,
    latMax: 25,
    lngMin: -180,
    lngMax: -90,
    months: [5, 6, 7, 8, 9, 10, 11],
  },
  {
    name: 'W Pacific (typhoons)',
    french: 'Pacifique O (typhons)',
    latMin: 5,
    latMax: 40,
    lngMin: 100,
    lngMax: 180,
    months: [5, 6, 7, 8, 9, 10, 11, 12],
  },
  {
    name: 'N Indian Ocean',
    french: 'Océan Indien N',
    latMin: 5,
    latMax: 25,
    lngMin: 50,
    lngMax: 100,
    months: [4, 5, 6, 9, 10, 11, 12],
  },
  {
    name: 'S Indian Ocean',
    french: 'Océan Indien S',
    latMin: -35,
    latMax: -5,
    lngMin: 30,
    lngMax: 115,
    months: SOUTHERN_SUMMER,
  },
  // Reaches to 120° W, because cyclones hit French Polynesia in some years.
  {
    name: 'SW Pacific / Australia',
    french: 'Pacifique SO / Australie',
    latMin: -35,
    latMax: -5,
    lngMin: 115,
    lngMax: 240,
    months: SOUTHERN_SUMMER,
  },
];

function inBasin({ latMin, latMax, lngMin, lngMax }: CycloneBasin, lat: number, lng: number): boolean {
  return boxContains({ south: latMin, north: latMax, west: lngMin, east: lngMax }, lat, lng);
}

/** Returns the name of the cyclone basin that a position lies in. Null outside the basins and out of season. */
export function cycloneBasinAt(lat: number, lng: number, month: number): string | null {
  const basin = CYCLONE_BASINS.find((b) => b.months.includes(month) && inBasin(b, lat, lng));
  return basin?.name ?? null;
}

/** Returns the names of the basins that a way leads through in their seasons. */
export const cycloneBasinsOn = (way: readonly { lat: number; lng: number; time: number }[]): string[] => [
  ...new Set(
    way.flatMap(({ lat, lng, time }) => cycloneBasinAt(lat, lng, new Date(time).getUTCMonth() + 1) ?? []),
  ),
];

/** Returns the warning for a basin that `cycloneBasinAt` has returned. */
export function cycloneSeason(basin: string): Text {
  const french = CYCLONE_BASINS.find(({ name }) => name === basin)?.french ?? basin;
  return [`Cyclone season (${basin})`, `Saison des cyclones (${french})`];
}

/** Returns the latitudes between which the doldrums (ITCZ) lie in a month. */
export function itczBandForMonth(month: number): [minLat: number, maxLat: number] {
  if (month >= 6 && month <= 9) return [3, 18];
  if (month >= 11 || month <= 2) return [-5, 8];
  return [-2, 12];
}

export function isInItcz(lat: number, month: number): boolean {
  const [minLat, maxLat] = itczBandForMonth(month);
  return lat >= minLat && lat <= maxLat;
}
