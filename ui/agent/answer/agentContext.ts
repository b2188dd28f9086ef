import { type LatLng, pathLengthNm } from '../../../common/sphere';
import { utcDate, utcText } from '../../../common/utcTime';
import type { JudgedPassage } from '../../ahead/watch/checkPassageAhead';
import type { ContentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import { dayAndClockText } from '../../core/i18n/times';
import { pause } from '../../core/net/pause';
import { useChartPlace } from '../../core/session/useChartPlace';
import { useReckoning } from '../../core/session/useReckoning';
import { plannedDeparture } from '../../planning/passage/usePassagePlan';
import { activeRoute, planOf, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { reasonText } from '../../routing/departures/reasonText';
import type { IsochroneDepartureWindow } from '../../routing/isochroneResult';
import { arrivalText, durationText } from '../../routing/passage/passageTimes';
import { activePolar, usePolarSelection } from '../../routing/polar/usePolarSelection';
import { verdicts } from '../../routing/texts';
import { useGribStack } from '../../weather/grib/files/useGribStack';
import { chat } from '../agentTexts';
import { distanceByWaterNm } from './distanceByWater';

/** The sailor's situation at the time of a question: boat, active route, chart and forecast. */
export interface AgentAppContext {
  nowMs: number;
  /** Position by GPS or by dead reckoning since the last fix; null while unknown. */
  boat: (LatLng & { fixMinutesAgo: number }) | null;
  activeRoute: {
    name: string;
    waypoints: readonly (LatLng & { name?: string | undefined })[];
    departureMs: number;
    speedKn: number;
  } | null;
  polarName: string | null;
  mapCenter: LatLng;
  /** Reference time of the GRIB file in use; null without one. */
  gribRefMs: number | null;
}

export function agentContextNow(): AgentAppContext {
  const nowMs = Date.now();
  const { reckoned } = useReckoning.getState();
  const route = activeRoute(useUserRoutes.getState());
  const [firstStep] = useGribStack.getState().gribFile?.timeSteps ?? [];
  return {
    nowMs,
    boat: reckoned && {
      lat: reckoned.lat,
      lng: reckoned.lng,
      fixMinutesAgo: Math.max(0, Math.round((nowMs - reckoned.fix.at) / 60_000)),
    },
    activeRoute:
      route && route.waypoints.length > 0
        ? {
            name: route.name,
            waypoints: route.waypoints,
            departureMs: plannedDeparture(),
            speedKn: planOf(route).speedKn,
          }
        : null,
    polarName: activePolar(usePolarSelection.getState())?.name ?? null,
    mapCenter: useChartPlace.getState().center,
    gribRefMs: firstStep?.referenceTime ?? null,
  };
}

const SEASONS = {
  en: ['winter', 'spring', 'summer', 'autumn'],
  fr: ['hiver', 'printemps', 'été', 'automne'],
};

/** Returns the season in a month, 0 to 11. The equator counts as northern. */
export function seasonName(month: number, lat: number, language: ContentLanguage): string {
  const northernSeason = Math.floor(((month + 1) % 12) / 3);
  return SEASONS[language][(northernSeason + (lat < 0 ? 2 : 0)) % 4] as string;
}

/** Returns "43.295,5.374", the notation that the model is asked to use. */
const placeText = ({ lat, lng }: LatLng, decimals = 3) => `${lat.toFixed(decimals)},${lng.toFixed(decimals)}`;

/** Timeout of the search for ways round land, which can take many seconds. */
const TIMEOUT_MS = 5000;

/**
 * A route with more legs counts as an imported track. That was sailed already, so its length is measured directly from
 * point to point.
 */
const MAX_PLANNED_LEGS = 20;

/**
 * Returns the distance of each leg by water, null for a leg with no way by water. Returns null after a timeout or a failure.
 */
const legDistancesNm = (waypoints: readonly LatLng[]): Promise<(number | null)[] | null> =>
  Promise.race([
    Promise.all(waypoints.slice(1).map((to, i) => distanceByWaterNm(waypoints[i] as LatLng, to))),
    pause(TIMEOUT_MS, undefined).then(() => null),
  ]).catch(() => null);

/** Returns the prompt's lines about the active route: both ends, distances, departure and speed. */
async function routeText({
  waypoints,
  name,
  departureMs,
  speedKn,
}: NonNullable<AgentAppContext['activeRoute']>) {
  const first = waypoints[0];
  const last = waypoints.at(-1);
  if (!first || !last) return [];
  const isTrack = waypoints.length > MAX_PLANNED_LEGS + 1;
  const distancesNm = isTrack ? [] : await legDistancesNm(waypoints);
  const distanceText = (nm: number | null) => {
    if (distancesNm === null) return 'distance unknown';
    return nm === null ? 'no way by water' : `${nm.toFixed(0)} NM`;
  };
  const legsNm = distancesNm ?? [];
  const sumNm = legsNm.includes(null) ? null : legsNm.reduce<number>((sum, nm) => sum + (nm ?? 0), 0);
  const totalNm = isTrack ? pathLengthNm(waypoints) : sumNm;
  const legsText = legsNm.length > 1 ? ` (legs: ${legsNm.map(distanceText).join(' · ')})` : '';
  return [
    `- Active route "${name || 'unnamed'}": ${waypoints.length} waypoints, ${placeText(first)} → ${placeText(last)}, by water ${distanceText(totalNm)}${legsText}`,
    `- Planned departure ${utcText(departureMs)} UTC at ${speedKn} knots`,
  ];
}

/** The verdict on the active route with its reasons: "**WAIT** · 50 kts of wind on the way". */
export function verdictLine(judged: IsochroneDepartureWindow, language: ContentLanguage): string {
  const t = textsIn(language);
  return [`**${t(verdicts[judged.verdict])}**`, reasonText(judged, t)].filter(Boolean).join(' · ');
}

/** "45 NM in 14h10, arrival Sat 26 Dec 14:30 UTC" */
export const timesText = ({ passage }: JudgedPassage, language: ContentLanguage): string =>
  textsIn(language)(chat.passageTimes, {
    nm: passage.distanceNm.toFixed(0),
    hours: durationText(passage),
    arrival: arrivalText(passage, language),
  });

export interface Asked {
  /** Whether the passages are those of departures which the question names, and not of the planned one. */
  namesDeparture: boolean;
  language: ContentLanguage;
}

/** Returns the sailor's situation as a section of the prompt, with the verdict on the active route. */
export async function buildCurrentContextSection(
  context: AgentAppContext,
  passages: readonly JudgedPassage[],
  { namesDeparture, language }: Asked,
): Promise<string> {
  const { nowMs, boat, activeRoute: route, polarName, mapCenter, gribRefMs } = context;
  const { lat } = boat ?? mapCenter;
  const season = seasonName(new Date(nowMs).getUTCMonth(), lat, language);
  const fix =
    boat && boat.fixMinutesAgo > 0 ? ` (dead reckoning, last fix ${boat.fixMinutesAgo} min ago)` : '';
  return [
    '## Current context (the user is looking at this now)',
    `- Today: ${utcDate(nowMs)} (season here: ${season})`,
    boat ? `- The boat is at ${placeText(boat)}${fix}` : '- Where the boat is isn’t known',
    ...(route ? await routeText(route) : []),
    ...passages.flatMap((passage) => [
      `- Calculated by the program for this passage, to be told as it stands: leaving ${dayAndClockText(passage.passage.departureMs, language)}, ${timesText(passage, language)}`,
      `- The program's verdict on this passage, never to be told milder: ${verdictLine(passage.judged, language)}`,
    ]),
    ...(passages.length === 0 || namesDeparture
      ? []
      : ['- Both are for the planned departure. Asked about another one, say that they don’t hold for it']),
    ...(polarName ? [`- Selected boat polar: ${polarName}`] : []),
    `- Map centered at ${placeText(mapCenter, 2)}`,
    ...(gribRefMs === null ? [] : [`- Loaded GRIB reference time: ${utcText(gribRefMs)} UTC`]),
  ].join('\n');
}
