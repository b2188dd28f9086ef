import type { Opening } from '../../../common/land/openings';
import { maxBy } from '../../../common/maxBy';
import { HOUR_MS } from '../../../common/utcTime';
import { barsCrossedBy, endsBehindBar } from '../../harbours/pilot/isBehindBar';
import { allowsAllClear, type WeatherValue } from '../../weather/at/weatherAt';
import type { WaveState, WeatherLookUps } from '../../weather/passage/weatherGrid';
import { type Moment, type RoutedRoute, wayOf } from '../isochroneResult';
import { hourlyMoments } from '../router/hourlyMoments';
import { HOLDS_HOURS } from '../router/worstHours';

type Sea = Pick<WeatherValue<WaveState>, 'value' | 'fetchedAt'>;

/** The last known sea on the way to a harbour. */
export interface LastSea {
  sea: Sea;
  /** How long before the arrival the boat meets it. */
  hoursBefore: number;
  /** Whether the sea at the same place is known for the time of the arrival, too. If not, the forecast ends before. */
  coversArrival: boolean;
}

/** The sea by which a bar is judged when the boat arrives. */
export interface SeaOnBar {
  /** From the arrival on, hour by hour. */
  hours: readonly { sea: Sea | null }[];
  lastSea: LastSea | null;
}

/** Whether the entrance of a harbour with a bar can be passed at the arrival. */
export type BarState = 'quiet' | 'breaking' | 'unknown';

/** An onshore sea of this height breaks on a bar. */
const BREAKING_M = 2;
/** The forecast has no waves in a river. A harbour can lie so many hours up one, behind the bar at its mouth. */
const MAX_RIVER_HOURS = 3;

/** Height of the sea that counts as the bar's, in metres: the highest at the arrival and before it. 0 if none is known. */
const heightOnBar = ({
  hours,
  lastSea,
}: {
  hours: SeaOnBar['hours'];
  lastSea: Pick<LastSea, 'sea'> | null;
}) => Math.max(0, ...[lastSea, ...hours.slice(0, 2)].map((there) => there?.sea?.value.height ?? 0));

/**
 * The state of a bar when the boat arrives. A high sea counts as the bar's also if it is met long before, or known only from an old
 * forecast. A low one doesn't, nor if the forecast ends before the arrival.
 */
export function barState(seaOnBar: SeaOnBar, nowMs: number): BarState {
  if (heightOnBar(seaOnBar) >= BREAKING_M) return 'breaking';
  const { lastSea } = seaOnBar;
  const isOffMouth = lastSea?.coversArrival && lastSea.hoursBefore <= MAX_RIVER_HOURS;
  return isOffMouth && allowsAllClear(lastSea.sea, nowMs) ? 'quiet' : 'unknown';
}

/** A bar on a way, passed within the hour between two moments. That of the destination has no name of its own. */
interface BarOnWay {
  name?: string;
  from: Moment;
  to: Moment;
}

/** The bars that a way leads over, in its order, and at last that of the destination. */
function barsOn(way: readonly Moment[], moments: readonly Moment[]): BarOnWay[] {
  const end = way.at(-1);
  const crossed = barsCrossedBy(way).length > 0 ? moments : []; // most ways cross none
  return [
    ...crossed.slice(1).flatMap((to, i) => {
      const from = crossed[i] as Moment;
      return barsCrossedBy([from, to]).map(({ name }) => ({ name, from, to }));
    }),
    ...(end && endsBehindBar(way) ? [{ from: end, to: { ...end, time: end.time + HOUR_MS } }] : []),
  ];
}

/** The bars on the way of which the danger `breakingBar` tells. None if it tells of the destination's. */
export function breakingBarsOn(route: RoutedRoute): Opening[] {
  const { atMs = Number.POSITIVE_INFINITY } = route.dangers?.breakingBar ?? {};
  const way = wayOf(route);
  return atMs < (way.at(-1)?.time ?? 0) ? barsCrossedBy(way) : [];
}

/** Adds the danger of a breaking bar to a route that leads over one, or ends behind one. */
export function withBars(route: RoutedRoute, weather: WeatherLookUps): RoutedRoute {
  const way = wayOf(route);
  const moments = Array.from(hourlyMoments(way));
  const seaAt = ({ lat, lng, time }: Moment): Sea | null => {
    const value = weather.getWavesAt(lat, lng, time);
    return value && { value, fetchedAt: null };
  };
  const seas = barsOn(way, moments).map(({ from, to }) => {
    const before = moments.filter(
      ({ time }) => time <= from.time && from.time - time <= HOLDS_HOURS * HOUR_MS,
    );
    const [lastSea = null] = before.toReversed().flatMap((moment) => {
      const sea = seaAt(moment);
      return sea ? [{ sea }] : [];
    });
    const heightM = heightOnBar({ hours: [{ sea: seaAt(from) }, { sea: seaAt(to) }], lastSea });
    return { wave: Math.round(10 * heightM) / 10, heightM, atMs: from.time };
  });
  const worst = maxBy(seas, ({ heightM }) => heightM);
  if (!worst || worst.heightM < BREAKING_M) return route;
  const { wave, atMs } = worst;
  const before = route.dangers?.breakingBar?.wave ?? 0;
  return { ...route, dangers: { ...route.dangers, breakingBar: { wave: Math.max(wave, before), atMs } } };
}
