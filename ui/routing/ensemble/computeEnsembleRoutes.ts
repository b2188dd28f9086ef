import { haversineNm, type LatLng, placeOnLeg } from '../../../common/sphere';
import { percentileOf } from '../../weather/ensemble/ensembleForecast';
import type { WeatherGrid } from '../../weather/passage/weatherGrid';
import { type IsochroneResult, type RoutePoint, trackOf } from '../isochroneResult';
import type { PassageTask } from '../router/computePassage';
import { computeIsochroneInWorker } from '../router/isochroneWorkerPool';
import type { Confidence, EnsembleBundle, MemberRoute, RiskSample } from './ensembleBundle';

/** Interpolates the position on a track; before its first and after its last point, it returns that point. */
export function placeAt(track: readonly RoutePoint[], time: number): LatLng | null {
  const next = track.findIndex((point) => point.time >= time);
  const [from, to] = [track[next - 1], track[next]];
  if (!to) return track.at(-1) ?? null;
  if (!from) return to;
  return placeOnLeg(from, to, (time - from.time) / (to.time - from.time || 1));
}

/** The largest distance between any two of the places. */
export function spreadNm(places: readonly LatLng[]): number {
  return Math.max(0, ...places.flatMap((a) => places.map((b) => haversineNm(a.lat, a.lng, b.lat, b.lng))));
}

/**
 * Confidence in a passage that was routed with each member of an ensemble forecast. It is low if many of these routes don't
 * arrive, even if the others are close together.
 */
export function confidenceOf(midpointSpreadNm: number, arrivedShare: number): Confidence {
  if (midpointSpreadNm >= 30 || arrivedShare < 0.75) return 'low';
  return midpointSpreadNm >= 10 || arrivedShare < 0.9 ? 'medium' : 'high';
}

/** Approximate number of risk samples for a passage. */
const SAMPLES = 20;

/** Statistics of the winds that the members of an ensemble forecast have at a place; null if none has a wind there. */
export function riskAt(
  place: LatLng & { time: number },
  winds: readonly (number | null)[],
): RiskSample | null {
  const rising = winds.filter((kn) => kn !== null).sort((a, b) => a - b);
  if (rising.length === 0) return null;
  const share = (limit: number) => rising.filter((kn) => kn > limit).length / rising.length;
  const { lat, lng, time } = place;
  return {
    lat,
    lng,
    time,
    pWind25: share(25),
    pWind35: share(35),
    windSpread: percentileOf(rising, 90) - percentileOf(rising, 10),
    meanWind: rising.reduce((sum, kn) => sum + kn, 0) / rising.length,
  };
}

/** Divides the passage into stretches and returns the riskiest sample of each, so that no gale is left out. */
function worstOfStretches(risks: readonly (RiskSample | null)[]): RiskSample[] {
  const length = Math.max(1, Math.floor(risks.length / SAMPLES));
  return Array.from({ length: Math.ceil(risks.length / length) }, (_, i) =>
    risks
      .slice(i * length, (i + 1) * length)
      .filter((risk) => risk !== null)
      .sort((a, b) => b.pWind35 - a.pWind35 || b.pWind25 - a.pWind25 || b.meanWind - a.meanWind),
  ).flatMap(([worst]) => worst ?? []);
}

/** The members of an ensemble forecast. */
export interface Members {
  modelId: string;
  /** When the forecast was fetched, or when the GRIB file was made. */
  forecastAt: number;
  count: number;
  /** The weather of a member, counted from 0; null if it has no wind for the passage. */
  weatherOf(member: number): WeatherGrid | null | Promise<WeatherGrid | null>;
}

interface EnsembleOptions {
  signal: AbortSignal;
  onProgress(done: number, total: number): void;
}

/** Number of members that are routed at the same time. More would need too much memory. */
const CONCURRENT_MEMBERS = 6;

/**
 * Computes the route of a passage in the weather of each member of an ensemble forecast. Null if none of the routes arrives.
 */
export async function computeEnsembleRoutes(
  task: PassageTask,
  { optimizedRoute, selectedParetoIndex }: Pick<IsochroneResult, 'optimizedRoute' | 'selectedParetoIndex'>,
  members: Members,
  { signal, onProgress }: EnsembleOptions,
): Promise<EnsembleBundle | null> {
  const track = trackOf(optimizedRoute);
  const middle = ((track[0]?.time ?? 0) + (track.at(-1)?.time ?? 0)) / 2;
  const winds: (number | null)[][] = track.map(() => []);
  const arrived: { route: MemberRoute; halfWay: LatLng | null }[] = [];
  const membersToSail = Array.from({ length: members.count }, (_, member) => member);
  let routedCount = 0;

  async function sailThrough(member: number) {
    const weather = await members.weatherOf(member);
    signal.throwIfAborted();
    if (!weather) return;
    for (const [i, { lat, lng, time }] of track.entries())
      winds[i]?.push(weather.getWindAt(lat, lng, time)?.speed ?? null);
    const result = await computeIsochroneInWorker(task, weather, { signal }).catch(() => null);
    signal.throwIfAborted();
    if (!result || result.isPartialRoute || result.optimizedRoute.points.length < 2) return;
    const { points, totalTimeHours, maxWind, maxWave } = result.optimizedRoute;
    const route = {
      memberIndex: member,
      points: points.map(({ lat, lng, time }) => ({ lat, lng, time })),
      totalTimeHours,
      maxWind,
      maxWave,
    };
    arrived.push({ route, halfWay: placeAt(trackOf(result.optimizedRoute), middle) });
  }
  const workers = Array.from({ length: CONCURRENT_MEMBERS }, async () => {
    for (let member = membersToSail.shift(); member !== undefined; member = membersToSail.shift()) {
      await sailThrough(member);
      onProgress(++routedCount, members.count);
    }
  });
  await Promise.all(workers);
  if (arrived.length === 0) return null;
  const hours = arrived.map(({ route }) => route.totalTimeHours);
  // The passage itself counts too: members that agree with each other, but not with its forecast, make it no surer.
  const halfWayPlaces = [placeAt(track, middle), ...arrived.map(({ halfWay }) => halfWay)];
  const midpointSpreadNm = spreadNm(halfWayPlaces.filter((place) => place !== null));
  return {
    routes: arrived.map(({ route }) => route).sort((a, b) => a.memberIndex - b.memberIndex),
    partialCount: members.count - arrived.length,
    riskMetrics: worstOfStretches(track.map((place, i) => riskAt(place, winds[i] ?? []))),
    spread: {
      minTimeHours: Math.min(...hours),
      maxTimeHours: Math.max(...hours),
      meanTimeHours: hours.reduce((sum, value) => sum + value, 0) / hours.length,
      midpointSpreadNm,
      // With a single arrival the spread is always 0, so the confidence is set to low.
      confidence: confidenceOf(midpointSpreadNm, arrived.length > 1 ? arrived.length / members.count : 0),
    },
    modelId: members.modelId,
    forecastAt: members.forecastAt,
    paretoIndex: selectedParetoIndex,
    computedAt: Date.now(),
  };
}
