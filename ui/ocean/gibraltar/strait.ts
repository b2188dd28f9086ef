import type { Box, LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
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
  /** Into the Atlantic, close to the Spanish shore: only there does the stream overcome the inflow. */
  transitWestbound: TransitWindow | null;
}

/** The eastbound window opens this long before high water. */
const LEAD_MS = HOUR_MS / 2;
/** The stream close to the Spanish shore sets west from this long after a high water until this long before the next one. */
const WEST_FROM_MS = 3.5 * HOUR_MS;
const WEST_UNTIL_MS = 4 * HOUR_MS;

/** For each direction, the transit window that is open now, else the next one. `turns` must include the last high and low water. */
export function gibraltarTideWindows(turns: readonly TideTurn[], nowMs: number): TideWindows {
  const next = (isHigh: boolean) =>
    turns.find((turn) => turn.isHigh === isHigh && turn.timeMs > nowMs)?.timeMs ?? null;
  const highWaters = turns.filter(({ isHigh }) => isHigh);
  /** The first window that isn't over yet. Each begins some time after a high water. */
  const firstOpen = (windowFrom: (highMs: number, i: number) => TransitWindow | null) =>
    highWaters
      .map(({ timeMs }, i) => windowFrom(timeMs, i))
      .find((window) => window && window.endMs > nowMs) ?? null;
  return {
    nextHW: next(true),
    nextLW: next(false),
    transitEastbound: firstOpen((highMs) => {
      const low = turns.find(({ isHigh, timeMs }) => !isHigh && timeMs > highMs);
      return low ? { startMs: highMs - LEAD_MS, endMs: low.timeMs } : null;
    }),
    transitWestbound: firstOpen((highMs, i) => {
      const nextHigh = highWaters[i + 1];
      return nextHigh ? { startMs: highMs + WEST_FROM_MS, endMs: nextHigh.timeMs - WEST_UNTIL_MS } : null;
    }),
  };
}

/** Whether a view shows a part of the strait. */
export const overlapsStrait = ({ south, north, west, east }: Box, strait = GIBRALTAR_STRAIT_BOUNDS) =>
  east > strait.west && west < strait.east && north > strait.south && south < strait.north;
