import { type LatLng, pathLengthNm } from '../../../common/sphere';
import { utcDate, utcText } from '../../../common/utcTime';
import type { ContentLanguage } from '../../core/i18n/language';
import { pause } from '../../core/net/pause';
import { useChartPlace } from '../../core/session/useChartPlace';
import { useReckoning } from '../../course/reckoning/useReckoning';
import { plannedDeparture } from '../../planning/passage/usePassagePlan';
import { activeRoute, planOf, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { activePolar, usePolarSelection } from '../../routing/polar/usePolarSelection';
import { useGribStack } from '../../weather/grib/files/useGribStack';
import { sailedMiles } from './sailedMiles';

/** What the sailor has before him while he asks. */
export interface AgentAppContext {
  nowMs: number;
  /** Where the boat is, by her fix or by dead reckoning since; null while nobody knows. */
  boat: (LatLng & { fixMinutesAgo: number }) | null;
  activeRoute: {
    name: string;
    waypoints: readonly (LatLng & { name?: string | undefined })[];
    departureMs: number;
    speedKn: number;
  } | null;
  polarName: string | null;
  mapCenter: LatLng;
  gribRefMs: number | null;
}

export function agentContextNow(): AgentAppContext {
  const nowMs = Date.now();
  const { reckoned } = useReckoning.getState();
  const route = activeRoute(useUserRoutes.getState());
  const [step] = useGribStack.getState().gribFile?.timeSteps ?? [];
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
    gribRefMs: step?.referenceTime ?? null,
  };
}

const SEASONS = {
  en: ['winter', 'spring', 'summer', 'autumn'],
  fr: ['hiver', 'printemps', 'été', 'automne'],
};

/** The season of a month, 0 to 11. The equator counts as northern. */
export function seasonName(month: number, lat: number, language: ContentLanguage): string {
  const northern = Math.floor(((month + 1) % 12) / 3);
  return SEASONS[language][(northern + (lat < 0 ? 2 : 0)) % 4] as string;
}

/** "43.295,5.374": the form in which the model writes places too. */
const placeText = ({ lat, lng }: LatLng, decimals = 3) => `${lat.toFixed(decimals)},${lng.toFixed(decimals)}`;

/** Ways round land can take seconds, and a question doesn't wait for them all. */
const PATIENCE_MS = 5000;

/** An imported track has hundreds of legs, and its length is the boat's own way. */
const MOST_LEGS = 20;

async function routeText({
  waypoints,
  name,
  departureMs,
  speedKn,
}: NonNullable<AgentAppContext['activeRoute']>) {
  const [first, last] = [waypoints[0], waypoints.at(-1)];
  if (!first || !last) return [];
  const isTrack = waypoints.length > MOST_LEGS + 1;
  const known = isTrack
    ? []
    : await Promise.race([
        Promise.all(waypoints.slice(1).map((to, i) => sailedMiles(waypoints[i] as LatLng, to))),
        pause(PATIENCE_MS, undefined).then(() => null),
      ]);
  const legs = known ?? [];
  const nm = (miles: number | null) => {
    if (known === null) return 'distance unknown';
    return miles === null ? 'no way by water' : `${miles.toFixed(0)} nm`;
  };
  const sum = legs.includes(null) ? null : legs.reduce<number>((total, miles) => total + (miles ?? 0), 0);
  const total = isTrack ? pathLengthNm(waypoints) : sum;
  const parts = legs.length > 1 ? ` (legs: ${legs.map(nm).join(' · ')})` : '';
  return [
    `- Active route "${name || 'unnamed'}": ${waypoints.length} waypoints, ${placeText(first)} → ${placeText(last)}, by water ${nm(total)}${parts}`,
    `- Planned departure ${utcText(departureMs)} UTC at ${speedKn} knots`,
  ];
}

/** What the language model is told of the moment in which it is asked. */
export async function buildCurrentContextSection(
  context: AgentAppContext,
  language: ContentLanguage,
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
    ...(polarName ? [`- Selected boat polar: ${polarName}`] : []),
    `- Map centered at ${placeText(mapCenter, 2)}`,
    ...(gribRefMs === null ? [] : [`- Loaded GRIB reference time: ${utcText(gribRefMs)} UTC`]),
  ].join('\n');
}
