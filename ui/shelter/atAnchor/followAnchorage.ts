import { haversineNm, type LatLng } from '../../../common/sphere';
import { onChangeOf } from '../../core/kit/reportFaults';
import { fetchPointForecast } from '../../core/net/pointForecast';
import { useOverlays } from '../../core/session/overlays';
import { positionNow, useBoat } from '../../core/session/useBoat';
import type { KnownHarbour } from '../../harbours/nearWay/harboursNearWay';
import { harboursOnBoard } from '../../harbours/nearWay/harboursOnBoard';
import { useAnchorAlarm } from '../../safety/anchor/useAnchorAlarm';
import { everyHour, fileCovers, onHandForWarnings } from '../../weather/at/weatherAt';
import { weatherOnHand } from '../../weather/at/weatherOnHand';
import { PROTECTION_ALERT_THRESHOLD } from '../protection/alertThreshold';
import {
  fullHour,
  isNightKnown,
  leastSheltered,
  NIGHT_HOURS,
  protectionHours,
  rollingHour,
} from '../protection/protection';
import { computeShelterSectors, isTerrainKnown, type Terrain } from '../protection/terrain';
import { type Rest, restOf } from './restingPlace';
import { UNDER_WAY, useAtAnchor } from './useAtAnchor';

const NEAREST_ANCHORAGE_RADIUS_NM = 1;
/** A computer without a receiver guesses by its network, often miles off. */
const COARSEST_M = 200;
/** How often the weather there is looked at; forecasts come every few hours. */
const LOOK_EVERY_MS = 10 * 60_000;
const ASK_EVERY_MS = 30 * 60_000;

/** Of 0.001°: the terrain isn't asked for anew because the boat swings. */
const rounded = ({ lat, lng }: LatLng): LatLng => ({
  lat: Number(lat.toFixed(3)),
  lng: Number(lng.toFixed(3)),
});

function nearestAnchorage({ lat, lng }: LatLng, harbours: readonly KnownHarbour[]): KnownHarbour | null {
  const near = harbours
    .filter(({ kind }) => kind === 'anchorage')
    .map((harbour) => ({ harbour, nm: haversineNm(lat, lng, harbour.lat, harbour.lng) }))
    .filter(({ nm }) => nm <= NEAREST_ANCHORAGE_RADIUS_NM);
  return near.sort((a, b) => a.nm - b.nm)[0]?.harbour ?? null;
}

/** Who shows neither the boat nor any harbours gets no word of anchorages. */
const showsHarbours = () => {
  const { showOwnShip, showSeaSeek, showActiveCaptain, showHarbours } = useOverlays.getState();
  return showOwnShip && (showSeaSeek || showActiveCaptain || showHarbours);
};

const isAtAnchor = (anchorage: KnownHarbour | null) =>
  useAnchorAlarm.getState().anchor !== null || (anchorage !== null && showsHarbours());

let terrainAskedAt = Number.NEGATIVE_INFINITY;

/** Null where it isn't known yet, and another place was asked for a moment ago: a boat adrift would use up the day's quota. */
async function terrainAt(at: LatLng, nowMs: number): Promise<Terrain | null> {
  if (!(await isTerrainKnown(at))) {
    if (Math.abs(nowMs - terrainAskedAt) < ASK_EVERY_MS) return null;
    terrainAskedAt = nowMs;
  }
  return computeShelterSectors(at);
}

async function lookAtShelter() {
  const { at, isAtAnchor } = useAtAnchor.getState();
  if (!at || !isAtAnchor) return;
  const now = Date.now();
  const terrain = await terrainAt(at, now);
  if (!fileCovers(weatherOnHand().file, at, now, ['wind', 'sea'], now))
    await fetchPointForecast(at.lat, at.lng, { isLasting: true, waitForNew: true });
  if (useAtAnchor.getState().at !== at) return;
  const onHand = onHandForWarnings(weatherOnHand(), now);
  const coming = everyHour(onHand, at, fullHour(now), NIGHT_HOURS + 1);
  const hours = terrain?.phase === 'ready' ? protectionHours(terrain.sectors, coming) : [];
  const score = hours[0]?.scores?.overallScore ?? null;
  const least = leastSheltered(hours)?.scores?.overallScore ?? null;
  // A night that is known in part can be worse than that, and never better.
  const isKnown = isNightKnown(hours, now) || (least !== null && least < PROTECTION_ALERT_THRESHOLD);
  const lowest = isKnown ? least : null;
  useAtAnchor.setState({ score, lowest, isRolling: rollingHour(hours) !== null });
}

/** Follows the boat to her anchorage. Returns the clean-up. */
export function followAnchorage(): () => void {
  let rest: Rest | null = null;
  const arrive = async (at: LatLng) => {
    useAtAnchor.setState({ at, score: null, lowest: null });
    const anchorage = nearestAnchorage(at, await harboursOnBoard([at]));
    const before = useAtAnchor.getState();
    if (before.at !== at) return;
    const isDismissed = before.isDismissed && anchorage?.id === before.anchorage?.id;
    useAtAnchor.setState({ anchorage, isAtAnchor: isAtAnchor(anchorage), isDismissed });
    await lookAtShelter();
  };
  const look = () => {
    const boat = useBoat.getState();
    const now = Date.now();
    const position = positionNow(boat, now, COARSEST_M);
    if (!position) return; // instruments that are off at night don't move the boat
    const before = rest;
    rest = restOf(before, position, boat.speed, now);
    if (rest === before) return;
    if (rest.isLying) void arrive(rounded(rest));
    else if (useAtAnchor.getState().at) useAtAnchor.setState(UNDER_WAY);
  };
  const decide = () => {
    const { at, anchorage, isAtAnchor: was } = useAtAnchor.getState();
    const is = at !== null && isAtAnchor(anchorage);
    if (is === was) return;
    useAtAnchor.setState({ isAtAnchor: is });
    void lookAtShelter();
  };
  look();
  const timer = setInterval(() => void lookAtShelter(), LOOK_EVERY_MS);
  const unfollow = [
    onChangeOf(useBoat, (now, before) => {
      if (now.isSimulated !== before.isSimulated) {
        rest = null;
        useAtAnchor.setState(UNDER_WAY);
      }
      if (now.newest !== before.newest) look();
    }),
    onChangeOf(useOverlays, decide),
    onChangeOf(useAnchorAlarm, (now, before) => {
      if (now.anchor !== before.anchor) decide();
    }),
  ];
  return () => {
    clearInterval(timer);
    for (const leave of unfollow) leave();
    useAtAnchor.setState(UNDER_WAY);
  };
}
