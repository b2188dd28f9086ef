import { SAME_TIDE_MS, type TidePrediction } from '../../../common/tideService';
import { formatNumber } from '../../core/i18n/format';
import { heightsOf } from './tideService';
import { type TideHeight, type TideTurn, tideHeightAt, tideTurns } from './tideTurns';

/** The height at the nearest gauge, and the lowest and highest of all gauges that the place is compared with. */
export interface HeightRange {
  heightM: number;
  lowestM: number;
  highestM: number;
}

/**
 * The tide at a place. If it has no gauge of its own, its heights lie between those of the gauges around it, and its times are
 * those of the nearest one.
 */
export interface TideRange {
  /** At the nearest gauge. */
  heights: TideHeight[];
  /** At each moment the lowest of all gauges. */
  lowest: TideHeight[];
  /** At each moment the highest of all gauges. */
  highest: TideHeight[];
  /** High and low waters, each with the range of the gauges' own heights of that tide. */
  turns: (TideTurn & HeightRange)[];
}

export function tideRange(tide: TidePrediction): TideRange {
  const heights = heightsOf(tide);
  const others = (tide.other_stations ?? []).map(heightsOf);
  const extremes = (pick: (...heightsM: number[]) => number) =>
    heights.map(({ timeMs, heightM }) => ({
      timeMs,
      heightM: pick(heightM, ...others.flatMap((other) => tideHeightAt(other, timeMs) ?? [])),
    }));
  const turns = tideTurns(heights).map((turn, i, allTurns) => {
    const pick = turn.isHigh ? Math.max : Math.min;
    // In some harbours the water falls a little between two high waters close together.
    const fromMs = Math.max(allTurns[i - 1]?.timeMs ?? 0, turn.timeMs - SAME_TIDE_MS);
    const toMs = Math.min(allTurns[i + 1]?.timeMs ?? Number.POSITIVE_INFINITY, turn.timeMs + SAME_TIDE_MS);
    const ownHeightsM = others.flatMap((other) => {
      const sameTide = other.filter(({ timeMs }) => timeMs >= fromMs && timeMs <= toMs);
      return sameTide.length > 0 ? pick(...sameTide.map(({ heightM }) => heightM)) : [];
    });
    return {
      ...turn,
      lowestM: Math.min(turn.heightM, ...ownHeightsM),
      highestM: Math.max(turn.heightM, ...ownHeightsM),
    };
  });
  return { heights, lowest: extremes(Math.min), highest: extremes(Math.max), turns };
}

/** The heights at a moment; null outside the prediction. */
export function heightRangeAt({ heights, lowest, highest }: TideRange, timeMs: number): HeightRange | null {
  const [heightM, lowestM, highestM] = [heights, lowest, highest].map((curve) => tideHeightAt(curve, timeMs));
  return heightM == null || lowestM == null || highestM == null ? null : { heightM, lowestM, highestM };
}

/** Gauges whose heights differ by no more than this agree. */
const AGREEMENT_M = 0.3;

/** "2.4–4.6 m"; "4.6 m" if the gauges agree. `metres` formats a single height. */
export function heightText(
  { heightM, lowestM, highestM }: HeightRange,
  metres = (height: number) => `${formatNumber(height, 1)} m`,
): string {
  if (highestM - lowestM <= AGREEMENT_M) return metres(heightM);
  return `${formatNumber(lowestM, 1)}${lowestM < 0 ? ' – ' : '–'}${metres(highestM)}`;
}
