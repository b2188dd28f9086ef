import { haversineNm, type LatLng } from '../../../common/sphere';
import { onChangeOf } from '../../core/kit/reportFaults';
import { fetchPointForecast } from '../../core/net/pointForecast';
import { useOverlays } from '../../core/session/overlays';
import { harboursOnBoard, type KnownHarbour } from '../../harbours/nearWay/knownHarbours';
import { useRestingPlace } from '../../onboard/ship/restingPlace';
import { useAnchorAlarm } from '../../safety/anchor/useAnchorAlarm';
import { getLoadedWeather } from '../../weather/at/getLoadedWeather';
import { hourlyWeather, loadedWeatherForWarnings } from '../../weather/at/weatherAt';
import { PROTECTION_ALERT_THRESHOLD } from '../protection/alertThreshold';
import {
  isWindKnownForStay,
  leastSheltered,
  protectionHours,
  rollingHour,
  STAY_HOURS,
  startOfHour,
} from '../protection/protection';
import { computeShelterSectors, isTerrainKnown, type Terrain, terrainLimiter } from '../protection/terrain';
import { type AtAnchor, UNDER_WAY, useAtAnchor } from './useAtAnchor';

const NEAREST_ANCHORAGE_RADIUS_NM = 1;
const HARBOUR_RADIUS_NM = 0.5;
/** How often the scores are updated. New forecasts come every few hours. */
const UPDATE_MS = 10 * 60_000;

/** Rounds to 0.001°, about 100 m, so that the terrain isn't requested again while the boat swings. */
const rounded = ({ lat, lng }: LatLng): LatLng => ({
  lat: Number(lat.toFixed(3)),
  lng: Number(lng.toFixed(3)),
});

/** What is known about where the boat lies: the nearest anchorage, and whether she is in a harbour instead. */
export function surroundings(
  { lat, lng }: LatLng,
  harbours: readonly KnownHarbour[],
): Pick<AtAnchor, 'anchorage' | 'isInHarbour'> {
  const nearby = harbours
    .map((harbour) => ({ harbour, distanceNm: haversineNm(lat, lng, harbour.lat, harbour.lng) }))
    .filter(({ distanceNm }) => distanceNm <= NEAREST_ANCHORAGE_RADIUS_NM)
    .sort((a, b) => a.distanceNm - b.distanceNm);
  const anchorage = nearby.find(({ harbour }) => harbour.kind === 'anchorage')?.harbour ?? null;
  const [nearest] = nearby;
  const isInHarbour =
    nearest !== undefined && nearest.harbour !== anchorage && nearest.distanceNm <= HARBOUR_RADIUS_NM;
  return { anchorage, isInHarbour };
}

/**
 * Whether the chart shows the boat and harbours, such as those of the built-in pilot guide (SeaSeek). Otherwise the panel doesn't
 * open just because an anchorage is near.
 */
const showsHarbours = () => {
  const { showOwnShip, showSeaSeek, showActiveCaptain, showHarbours } = useOverlays.getState();
  return showOwnShip && (showSeaSeek || showActiveCaptain || showHarbours);
};

const isAtAnchor = (anchorage: KnownHarbour | null) =>
  useAnchorAlarm.getState().anchor !== null || (anchorage !== null && showsHarbours());

/** Lets new terrain be requested only every half hour, so that a boat adrift doesn't use up the day's quota. */
const limiter = terrainLimiter(30 * 60_000);

/** The terrain around a place. Null if it isn't stored, and another place's was requested less than half an hour ago. */
async function terrainAt(place: LatLng, nowMs: number): Promise<Terrain | null> {
  if (!(await isTerrainKnown(place))) {
    if (!limiter.mayRequest(nowMs)) return null;
    limiter.noteRequest(nowMs);
  }
  return computeShelterSectors(place);
}

/** Scores the shelter of the boat's position for the next 24 hours, and writes the scores to the store. */
async function updateScores() {
  const { position, isAtAnchor } = useAtAnchor.getState();
  if (!position || !isAtAnchor) return;
  const nowMs = Date.now();
  const terrain = await terrainAt(position, nowMs);
  await fetchPointForecast(position.lat, position.lng, { isLasting: true, waitForNew: true });
  if (useAtAnchor.getState().position !== position) return;
  const onHand = loadedWeatherForWarnings(getLoadedWeather(), nowMs);
  const weather = hourlyWeather(onHand, position, startOfHour(nowMs), STAY_HOURS + 1);
  const hours = terrain?.phase === 'ready' ? protectionHours(terrain.sectors, weather) : [];
  const score = hours[0]?.scores?.overallScore ?? null;
  const lowestKnownScore = leastSheltered(hours)?.scores?.overallScore ?? null;
  // Unknown hours can only lower the score. So a poor score is valid without them, a good one isn't.
  const isPoor = lowestKnownScore !== null && lowestKnownScore < PROTECTION_ALERT_THRESHOLD;
  const lowestScore = isPoor || isWindKnownForStay(hours, nowMs) ? lowestKnownScore : null;
  useAtAnchor.setState({ score, lowestScore, isRolling: rollingHour(hours) !== null });
}

/** Detects when the boat stops at an anchorage, and keeps `useAtAnchor` up to date. Returns the clean-up. */
export function followAnchorage(): () => void {
  const onArrival = async (position: LatLng) => {
    useAtAnchor.setState({ position, isInHarbour: null, score: null, lowestScore: null });
    const { anchorage, isInHarbour } = surroundings(position, await harboursOnBoard([position]));
    const before = useAtAnchor.getState();
    if (before.position !== position) return;
    const isDismissed = before.isDismissed && anchorage?.id === before.anchorage?.id;
    useAtAnchor.setState({ anchorage, isInHarbour, isAtAnchor: isAtAnchor(anchorage), isDismissed });
    await updateScores();
  };
  const followRestingPlace = () => {
    const { place } = useRestingPlace.getState();
    if (place) void onArrival(rounded(place));
    else useAtAnchor.setState(UNDER_WAY);
  };
  const updateIsAtAnchor = () => {
    const state = useAtAnchor.getState();
    const isNowAtAnchor = state.position !== null && isAtAnchor(state.anchorage);
    if (isNowAtAnchor === state.isAtAnchor) return;
    useAtAnchor.setState({ isAtAnchor: isNowAtAnchor });
    void updateScores();
  };
  followRestingPlace();
  const timer = setInterval(() => void updateScores(), UPDATE_MS);
  const unsubscribes = [
    onChangeOf(useRestingPlace, followRestingPlace),
    onChangeOf(useOverlays, updateIsAtAnchor),
    onChangeOf(useAnchorAlarm, (now, before) => {
      if (now.anchor !== before.anchor) updateIsAtAnchor();
    }),
  ];
  return () => {
    clearInterval(timer);
    for (const unsubscribe of unsubscribes) unsubscribe();
    useAtAnchor.setState(UNDER_WAY);
  };
}
