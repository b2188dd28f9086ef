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

const doAgree = ({ lowestM, highestM }: HeightRange) => highestM - lowestM <= AGREEMENT_M;

/**
 * The heights that a keel can count on. Gauges that agree count as one, also on a rising tide that reaches them some minutes apart.
 * But no tide counts as higher than the lowest height that `heightText` tells of its high water.
 */
export function heightsForKeel({ heights, lowest, turns }: TideRange): TideHeight[] {
  const highWaters = turns.filter(({ isHigh }) => isHigh);
  return heights.map(({ timeMs, heightM }, i) => {
    const lowestM = lowest[i]?.heightM ?? heightM;
    const highWater = highWaters.find((turn) => Math.abs(turn.timeMs - timeMs) <= SAME_TIDE_MS);
    if (!highWater) return { timeMs, heightM: lowestM };
    const toldM = doAgree(highWater) ? highWater.heightM : highWater.lowestM;
    return { timeMs, heightM: Math.min(heightM, lowestM + AGREEMENT_M, toldM) };
  });
}

/** "2.4–4.6 m"; "4.6 m" if the gauges agree. `metres` formats a single height. */
export function heightText(
  range: HeightRange,
  metres = (height: number) => `${formatNumber(height, 1)} m`,
): string {
  const { heightM, lowestM, highestM } = range;
  if (doAgree(range)) return metres(heightM);
  return `${formatNumber(lowestM, 1)}${lowestM < 0 ? ' – ' : '–'}${metres(highestM)}`;
}
