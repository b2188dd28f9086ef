import { HOUR_MS } from '../../../common/utcTime';
import { pause } from '../../core/net/pause';
import { departureOf } from '../../planning/passage/usePassagePlan';
import { isMeasured, riskMeasured } from '../../routing/departures/measuredRisk';
import { rankedDepartures, recommendable } from '../../routing/departures/rankedDepartures';
import type { IsochroneDepartureWindow } from '../../routing/isochroneResult';
import { judgedPassage, type PassageJudging } from '../../routing/passage/judgedPassage';
import { type Passage, type PassageInput, simulatePassage } from '../../routing/passage/simulatePassage';
import { isOfKind } from '../../routing/reasons';
import { reasonsAgainst } from '../../routing/reasonsAgainst';
import type { WeatherHour } from '../../weather/at/weatherAt';
import { isTooNear } from '../../weather/cyclones/cycloneAdvisories';
import {
  type CalmDepartureWindow,
  findCalmDepartureWindows,
  findWeatherWindows,
  knownUntilMs,
  type WeatherWindow,
} from './findWeatherWindows';

type WithDeparture<Window> = Window & {
  /** The best departure within the window, never one with the verdict WAIT. For a boat under way: the rest of her passage. */
  departure: IsochroneDepartureWindow;
};

/** Whether a spell of good weather may be praised: no part of the weather on the way is bad or in doubt. */
export const isPraiseworthy = ({ departure }: WithDeparture<unknown>): boolean =>
  departure.verdict === 'GO' ||
  (departure.verdict !== 'CHECKING' && reasonsAgainst(departure).every(isOfKind('way')));

/** The spells of good weather that a search has found, each with a departure. */
export interface WindowsFound {
  /** Spells that are calm enough to leave in, even without any wind. The best departure first. */
  departureWindows: WithDeparture<CalmDepartureWindow>[];
  /** Spells with a good sailing breeze. */
  weatherWindows: WithDeparture<WeatherWindow>[];
  /** Number of spells left out because every departure in them is a WAIT. */
  rejectedCount: number;
  /** The first departure that would come too near to a cyclone. */
  intoCyclone?: IsochroneDepartureWindow | undefined;
  /** The last hour up to which wind, gusts and sea are known; null if they aren't known now. */
  knownUntilMs: number | null;
}

/** Time between two judged departures, as in the panel "Departures". No window is shorter, so each contains a departure. */
const STEP_MS = 6 * HOUR_MS;
const MAX_WEATHER_WINDOWS = 3;
const MIN_SCORE = 40;

const isWorthListing = ({ quality, score }: WeatherWindow) => quality !== 'moderate' || score >= MIN_SCORE;

interface WindowSearch {
  /** Weather at the start of the passage. */
  hours: readonly WeatherHour[];
  passageInput: PassageInput;
  judging: PassageJudging;
  signal?: AbortSignal;
}

/** Departures to judge: the soonest possible one, the planned one, and others at steps of six hours from the planned one. */
function departuresToJudge(plannedMs: number, nowMs: number, lastMs: number): number[] {
  const soonestMs = departureOf({ departureMs: null }, nowMs);
  const offsetMs = (((plannedMs - soonestMs) % STEP_MS) + STEP_MS) % STEP_MS;
  const departures = [soonestMs];
  for (let timeMs = soonestMs + offsetMs; timeMs <= lastMs; timeMs += STEP_MS)
    if (timeMs > soonestMs) departures.push(timeMs);
  return departures;
}

/** 2 for a departure that comes too near to a cyclone, 1 for one that may meet it, else 0. */
const cycloneThreat = ({ cyclone }: IsochroneDepartureWindow): number =>
  isTooNear(cyclone) ? 2 : cyclone ? 1 : 0;

/**
 * Divides the hours where the threat to departures changes, so that no good spell outlasts its departures. Of the two judged departures
 * around an hour, the greater threat from cyclones counts, and the better verdict: it is worth leaving then if one of them isn't a WAIT.
 */
function dividedByThreat(
  hours: readonly WeatherHour[],
  judged: readonly IsochroneDepartureWindow[],
): WeatherHour[][] {
  const threatAt = ({ timeMs }: WeatherHour) => {
    const before = judged.findLast(({ departureTime }) => departureTime.getTime() < timeMs + HOUR_MS);
    const after = judged.find(({ departureTime }) => departureTime.getTime() >= timeMs);
    const around = [before, after].filter((departure) => departure !== undefined);
    const isWait = around.length > 0 && around.every(({ verdict }) => verdict === 'WAIT');
    return isWait ? 'WAIT' : Math.max(0, ...around.map(cycloneThreat));
  };
  const parts: { threat: number | 'WAIT'; hours: WeatherHour[] }[] = [];
  for (const hour of hours) {
    const threat = threatAt(hour);
    const part = parts.at(-1);
    if (part?.threat === threat) part.hours.push(hour);
    else parts.push({ threat, hours: [hour] });
  }
  return parts.map((part) => part.hours);
}

/** Finds windows for a boat in harbour or at anchor. Each is kept only if a departure within it is no WAIT. */
export async function windowsToLeave(search: WindowSearch): Promise<WindowsFound> {
  const { hours, passageInput, judging, signal } = search;
  const { limits, nowMs, measured, never } = judging;
  // Where the boat measures worse weather than was forecast, no good spell begins in the coming hours.
  const isWrong = riskMeasured(measured, never) !== null;
  const start = passageInput.legs[0]?.[0];
  const believed = hours.filter(({ timeMs }) => !isWrong || !isMeasured(measured, start, timeMs, nowMs));
  const isWithin = (departureMs: number, { startMs, endMs }: CalmDepartureWindow) =>
    departureMs >= startMs && departureMs < endMs + HOUR_MS;
  // Those outside the spells are judged, too: if they all meet a gale, one whose forecast ends before it is no window.
  const judged: IsochroneDepartureWindow[] = [];
  for (const departureMs of departuresToJudge(passageInput.departureMs, nowMs, hours.at(-1)?.timeMs ?? 0)) {
    judged.push(judgedPassage(simulatePassage({ ...passageInput, departureMs }), judging));
    // Keeps the page responsive. Skipped while the page is hidden, because its timers then fire only once a minute.
    if (!globalThis.document?.hidden) await pause(0, signal);
    signal?.throwIfAborted();
  }
  const parts = dividedByThreat(believed, judged);
  const calmSpells = parts.flatMap((part) => findCalmDepartureWindows(part, limits, nowMs));
  const fairSpells = parts.flatMap((part) => findWeatherWindows(part, limits, nowMs)).filter(isWorthListing);
  const ranked = recommendable(rankedDepartures(judged));
  const withDeparture = <Window extends CalmDepartureWindow>(windows: readonly Window[]) =>
    windows
      .flatMap((window): WithDeparture<Window>[] => {
        const departure = ranked.find(({ departureTime }) => isWithin(departureTime.getTime(), window));
        return departure ? [{ ...window, departure }] : [];
      })
      .sort((a, b) => a.departure.rank - b.departure.rank);
  const departureWindows = withDeparture(calmSpells);
  return {
    departureWindows,
    weatherWindows: withDeparture(fairSpells).slice(0, MAX_WEATHER_WINDOWS),
    rejectedCount: calmSpells.length - departureWindows.length,
    intoCyclone: judged.find(({ cyclone }) => isTooNear(cyclone)),
    knownUntilMs: knownUntilMs(hours, nowMs),
  };
}

/** Finds fair spells on the way of a boat that has left already. */
export function windowsUnderWay(
  passage: Passage,
  hours: readonly WeatherHour[],
  judging: PassageJudging,
): WindowsFound {
  const departure = judgedPassage(passage, judging);
  const fairSpells = findWeatherWindows(hours, judging.limits, judging.nowMs).filter(isWorthListing);
  const isWait = departure.verdict === 'WAIT';
  return {
    departureWindows: [],
    weatherWindows: isWait
      ? []
      : fairSpells.slice(0, MAX_WEATHER_WINDOWS).map((window) => ({ ...window, departure })),
    rejectedCount: isWait ? fairSpells.length : 0,
    knownUntilMs: knownUntilMs(hours, judging.nowMs),
  };
}
