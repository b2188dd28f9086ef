import type { Box, LatLng } from '../../../common/sphere';
import type { Text } from '../../core/i18n/texts';
import type { TideTurn } from '../tides/tideTurns';

export const GIBRALTAR_STRAIT_BOUNDS: Box = { south: 35.78, north: 36.2, west: -5.7, east: -5.1 };

/** Tarifa, whose tide is the reference for the strait. */
export const GIBRALTAR_REF: LatLng = { lat: 36.013, lng: -5.605 };

/** A tide race of the strait. */
export interface StraitHotspot extends LatLng {
  name: string;
  peakKt: number;
  /** Says when the stream there peaks or turns. */
  phaseHint: Text;
  warning: Text;
}

export const GIBRALTAR_HOTSPOTS: readonly StraitHotspot[] = [
  {
    name: 'Punta Camarinal',
    lat: 36.075,
    lng: -5.78,
    peakKt: 5,
    phaseHint: ['±2 h after Tarifa HW', '±2 h après la PM de Tarifa'],
    warning: [
      'Violent convergence on SW wind — avoid on flood tide',
      'Convergence violente par vent de secteur SO — à éviter au flot',
    ],
  },
  {
    name: 'Tarifa SE (Bajo de los Cabezos)',
    lat: 35.97,
    lng: -5.55,
    peakKt: 4,
    phaseHint: ['Peak ±3 h after HW', 'Maximum ±3 h après la PM'],
    warning: ['Shoals — sharp chop in fresh winds', 'Hauts-fonds — clapot court par vent frais'],
  },
  {
    name: 'Algeciras Bay south',
    lat: 36.1,
    lng: -5.4,
    peakKt: 3,
    phaseHint: ['Variable reversal', 'Renversement variable'],
    warning: [
      'Eddies behind Punta Carnero — cross seas',
      'Tourbillons derrière la pointe Carnero — mer croisée',
    ],
  },
  {
    name: 'Pointe d’Europa',
    lat: 36.105,
    lng: -5.345,
    peakKt: 4,
    phaseHint: ['Peak ±2 h after HW', 'Maximum ±2 h après la PM'],
    warning: [
      'Tide race with E swell — clear offshore route advised',
      'Raz par houle de secteur E — passer au large',
    ],
  },
];

const COLUMNS = 10;
const ROWS = 5;

/** Grid points at which the chart draws the current, including the corners of the strait's bounds. */
export function straitNodes(): LatLng[] {
  const { south, north, west, east } = GIBRALTAR_STRAIT_BOUNDS;
  return Array.from({ length: ROWS * COLUMNS }, (_, i) => ({
    lat: south + (Math.floor(i / COLUMNS) * (north - south)) / (ROWS - 1),
    lng: west + ((i % COLUMNS) * (east - west)) / (COLUMNS - 1),
  }));
}

export interface TransitWindow {
  startMs: number;
  endMs: number;
}

/** The next high and low waters at Tarifa, and the best times to pass the strait. */
export interface TideWindows {
  nextHW: number | null;
  nextLW: number | null;
  /** Into the Mediterranean: the tide sets east while the water falls at Tarifa. */
  transitEastbound: TransitWindow | null;
  /** Into the Atlantic: the tide sets west while the water rises at Tarifa. */
  transitWestbound: TransitWindow | null;
}

/** A window opens this long before the tide turns. */
const LEAD_MS = 30 * 60_000;

/** For each direction, the transit window that is open now, else the next one. `turns` must include the last high and low water. */
export function gibraltarTideWindows(turns: readonly TideTurn[], nowMs: number): TideWindows {
  const next = (isHigh: boolean) =>
    turns.find((turn) => turn.isHigh === isHigh && turn.timeMs > nowMs)?.timeMs ?? null;
  /** From shortly before a high water to the next low water; from low to high water if `isHigh` is false. */
  const windowFrom = (isHigh: boolean): TransitWindow | null => {
    const end = turns.findIndex((turn, i) => i > 0 && turn.isHigh !== isHigh && turn.timeMs > nowMs);
    const from = turns[end - 1];
    const to = turns[end];
    return from && to ? { startMs: from.timeMs - LEAD_MS, endMs: to.timeMs } : null;
  };
  return {
    nextHW: next(true),
    nextLW: next(false),
    transitEastbound: windowFrom(true),
    transitWestbound: windowFrom(false),
  };
}

/** Whether a view shows a part of the strait. */
export const overlapsStrait = ({ south, north, west, east }: Box, strait = GIBRALTAR_STRAIT_BOUNDS) =>
  east > strait.west && west < strait.east && north > strait.south && south < strait.north;
