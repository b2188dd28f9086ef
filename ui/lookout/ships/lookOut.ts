import * as v from 'valibot';
import {
  type Blind,
  type CameraConfig,
  DEMONSTRATION,
  type DetectionHealth,
} from '../../../common/shipDetection';
import type { LatLng } from '../../../common/sphere';
import { playOnce } from '../../core/alarm/alarmSound';
import type { Text } from '../../core/i18n/texts';
import { onChangeOf } from '../../core/kit/reportFaults';
import { setOverlay } from '../../core/session/overlays';
import { positionNow, useBoat } from '../../core/session/useBoat';
import { reportProblem, useProblems } from '../../core/store/problems';
import { storedValue } from '../../core/store/storedValue';
import { isSunUp } from '../../geo/time/sun';
import { logDarkVessel } from '../../logbook/automatic/logDarkVessel';
import { attitudeNow } from '../../onboard/ship/attitudeNow';
import { aisObstacle } from '../../traffic/ais/aisObstacles';
import { useAisFeeds } from '../../traffic/ais/useAisFeeds';
import { useAisVessels } from '../../traffic/ais/useAisVessels';
import { keepCamera, withoutSecrets } from '../camera/cameraConfig';
import { openDetectionProgram, startDetectionProgram, useDetectionProgram } from '../camera/detectionProgram';
import {
  type CameraAnswer,
  type Detection,
  fetchShipDetections,
  sendCameraConfig,
  setShipDetectionEnabled,
  shipDetectionHealth,
} from '../camera/detectionService';
import { comparison, shipDetection as texts } from '../lookoutTexts';
import { type AisMatch, compareWithAis } from './compareWithAis';
import { isWithoutAis, missShips, NONE_MISSED, newToSailor, type ToldShip } from './shipsWithoutAis';
import { DEMONSTRATED_ANGLE_DEG, type SeenShip, type Sight, useShipDetections } from './useShipDetections';

const { getState: now, setState: set } = useShipDetections;

const HEALTH_MS = 3000;
const POLL_MS = 800;
/** A wave is taken for a ship in one picture, not in many. */
const CERTAIN_PICTURES = 5;
/** Reporting interval within which every ship with a transponder has told of itself, one at anchor too. */
const AIS_ROUND_MS = 3 * 60_000;
/** Whether a receiver that has heard nothing for longer still works, nobody knows. */
const AIS_SILENCE_MS = 4 * 60_000;

const DARK_TONE = {
  gain: 0.25,
  tones: [
    [520, 140],
    [0, 60],
    [520, 140],
  ],
} as const;

type IsOver = () => boolean;

/** Runs `work` in a loop, pausing between runs. Returns a function that stops it. */
function repeat(work: (isOver: IsOver) => Promise<void>, pauseMs: number): () => void {
  let isOver = false;
  let timer: ReturnType<typeof setTimeout> | undefined;
  async function turn() {
    await work(() => isOver);
    if (!isOver) timer = setTimeout(turn, pauseMs);
  }
  void turn();
  return () => {
    isOver = true;
    clearTimeout(timer);
  };
}

let viewers = 0;
let stopAsking: (() => void) | null = null;
let stopLooking: (() => void) | null = null;

/** Asks for what somebody needs, and for nothing else. */
function follow() {
  const { running } = now();
  if (running || viewers > 0) stopAsking ??= repeat(askHealth, HEALTH_MS);
  else {
    stopAsking?.();
    stopAsking = null;
    set({ health: undefined });
  }
  if (running) stopLooking ??= repeat(look, POLL_MS);
  else {
    stopLooking?.();
    stopLooking = null;
    set({ sight: null });
  }
}

/** For views that show the camera or its state: keeps that up to date, and starts nothing. Returns the clean-up. */
export function watchCamera(): () => void {
  viewers++;
  follow();
  return () => {
    viewers--;
    follow();
  };
}

function setRunning(running: boolean) {
  set({ running });
  useAisFeeds.setState({ isNeededByCamera: running });
  follow();
}

/** Since the page was opened the program has told once whether it looks out. From then on the sailor decides. */
let isSettled = false;
let isSending = false;

async function askHealth(isOver: IsOver) {
  const health = await shipDetectionHealth();
  if (isOver()) return;
  const { camera, demonstration } = now();
  const lacksCamera = health?.blind === 'noCamera';
  const isOnItsWay = lacksCamera && (camera || demonstration);
  set({ health: isOnItsWay ? { ...health, blind: 'connecting' } : health });
  tellBlindness(health);
  if (!health) return;
  if (!isSettled && health.enabled) setRunning(true);
  isSettled = true;
  // A program that was started anew has forgotten what it was told.
  if (now().running && health.enabled === false) void setShipDetectionEnabled(true);
  // The page was opened anew.
  if (now().running && health.isDemonstration && !camera && !demonstration) {
    set({ demonstration: DEMONSTRATION });
  }
  if (!camera || demonstration || isSending || !(lacksCamera || health.isDemonstration)) return;
  isSending = true;
  void sendCameraConfig(camera).finally(() => {
    isSending = false;
  });
}

const BLINDNESS: Record<Blind, Text | null> = {
  off: null,
  noCamera: texts.lost,
  connecting: texts.lost,
  lost: texts.lost,
  dark: texts.tooDark,
  noHorizon: texts.noHorizon,
  starting: texts.notReady,
};
/** Start-up timeout of a camera or the detector. */
const BEGINNING_MS = 15_000;
const BEGINNINGS: readonly unknown[] = ['noCamera', 'connecting', 'starting'];

let toldBlindness: Text | null = null;
/** When it was last seen to see, or wasn't asked to. */
let sawAt = 0;

/** Whoever counts on the camera hears of it, whatever tab is open. */
function tellBlindness(health: DetectionHealth | null) {
  const at = Date.now();
  const blind = health ? health.blind : 'connecting';
  if (!blind || !now().running) sawAt = at;
  const isBeginning = BEGINNINGS.includes(blind) && at - Math.max(sawAt, startedAt) < BEGINNING_MS;
  const text = blind && now().running && !isBeginning ? BLINDNESS[blind] : null;
  if (text === toldBlindness) return;
  toldBlindness = text;
  if (text) reportProblem({ id: 'lookout', text });
  else useProblems.getState().putAway('lookout');
}

/** Since when the lookout runs, so that a ship's number of today isn't taken for one of yesterday. */
let startedAt = 0;
/** The ships of the last look that no transponder told of. */
let missed = NONE_MISSED;
let told: readonly ToldShip[] = [];
/** When nobody told of ships for the last time. */
let lackedAt = 0;

async function look(isOver: IsOver) {
  const at = Date.now();
  const boat = useBoat.getState();
  const position = positionNow(boat, at);
  const attitude = attitudeNow(at);
  const { heading } = attitude;
  // A lost fix doesn't make it day, and the camera isn't where a demonstration sails.
  const place = boat.isSimulated ? null : boat.position;
  const hasSun = place && isSunUp(place.lat, place.lng, at);
  const detections = await fetchShipDetections(attitude, hasSun);
  if (isOver()) return;
  if (!detections) {
    missed = NONE_MISSED;
    // The next word on its health comes later, and till then this must not pass for an empty sea.
    return set(({ health }) => ({
      sight: null,
      health: health && { ...health, blind: health.blind ?? 'starting' },
    }));
  }
  const isReal = !boat.isSimulated && !now().health?.isDemonstration;
  const noBearings = lackOfBearings(heading, detections);
  const notCompared = isReal ? obstacle(noBearings, position, at) : comparison.demonstration;
  const matches = isReal && position ? matchesOf(detections, position, at) : new Map<string, AisMatch>();
  const alone = detections.filter(({ id, framesSeen }) => !matches.has(id) && framesSeen >= CERTAIN_PICTURES);
  missed = missShips(missed, alone, notCompared ? null : heading, at);
  const { heardAt } = useAisVessels.getState();
  const ships = detections.map((detection): SeenShip => {
    const { id } = detection;
    return { ...detection, ais: matches.get(id) ?? null, isDark: isWithoutAis(missed.get(id), heardAt) };
  });
  set(({ health }) => ({
    sight: { ships, from: position, heading, noBearings, notCompared },
    health: health && { ...health, blind: null }, // whoever finds ships has begun to see
  }));
  tellDark({ ships, from: position }, at);
}

/** Why nobody can say in which direction a ship is. */
function lackOfBearings(heading: number | null, detections: readonly Detection[]): Text | null {
  const { camera, demonstration } = now();
  if (!demonstration && !camera?.viewAngleDeg) return comparison.noAngle;
  return heading === null || detections.some(({ bearing }) => bearing === null) ? comparison.noHeading : null;
}

/** Why of a ship that nobody tells of can't be said that it has no transponder. */
function obstacle(noBearings: Text | null, position: LatLng | null, at: number): Text | null {
  const { heardAt, heardSince } = useAisVessels.getState();
  const isSilent = at - (heardAt ?? 0) > AIS_SILENCE_MS;
  const lack = aisObstacle(at) ?? (isSilent ? comparison.silent : null);
  if (lack) {
    lackedAt = at;
    return lack;
  }
  if (noBearings) return noBearings;
  if (!position) return comparison.noPosition;
  return at - Math.max(lackedAt, heardSince ?? at) < AIS_ROUND_MS ? comparison.listening : null;
}

function matchesOf(detections: readonly Detection[], from: LatLng, at: number) {
  const turned = detections.flatMap(({ id, bearing, farthestNm }) =>
    bearing === null ? [] : [{ id, bearing, farthestNm }],
  );
  const { targets } = useAisVessels.getState();
  const matches = compareWithAis(turned, from, targets, at);
  return new Map(turned.flatMap(({ id }, i) => (matches[i] ? [[id, matches[i]] as const] : [])));
}

function tellDark({ ships, from }: Pick<Sight, 'ships' | 'from'>, at: number) {
  const turned = ships.flatMap(({ id, bearing, isDark }) =>
    bearing === null ? [] : [{ id: `${startedAt}-${id}`, bearing, isDark }],
  );
  const news = newToSailor(told, turned, at);
  told = news.told;
  if (news.fresh.length === 0) return;
  set(({ darkCount }) => ({ darkCount: darkCount + news.fresh.length }));
  if (now().hasSound) playOnce(DARK_TONE);
  if (from) for (const ship of news.fresh) void logDarkVessel(ship, from.lat, from.lng);
}

/** The sailor counts on the lookout. A restart ends it, because its program is too heavy to start by itself. */
const isWanted = storedValue('brivanta-ship-detection-on', v.boolean(), false);

/** Its program has ended, with ours or by the sailor's hand in the settings. */
function endWithProgram() {
  set({ demonstration: null });
  if (now().running) setRunning(false);
  toldBlindness = null;
  if (!isWanted.read()) return;
  isWanted.write(false);
  reportProblem({ id: 'lookout', text: texts.offSinceStart });
}

/** Switches the lookout on, and starts its program. The chart shows what it sees. */
export async function startLookout(): Promise<void> {
  startedAt = Date.now();
  isSettled = true;
  set({ darkCount: 0 });
  isWanted.write(now().demonstration === null);
  useProblems.getState().putAway('lookout');
  setOverlay('showShipDetection', true);
  await startDetectionProgram();
  setRunning(true);
  await setShipDetectionEnabled(true);
}

/** The program stays, and goes on showing the picture. */
export function stopLookout() {
  set({ demonstration: null });
  isWanted.write(false);
  setOverlay('showShipDetection', false);
  setRunning(false);
  useProblems.getState().putAway('lookout');
  toldBlindness = null;
  void setShipDetectionEnabled(false);
}

/** Tries the camera as the sailor has typed it, and keeps it when a picture comes. */
export async function connectCamera(typed: Omit<CameraConfig, 'detectionInterval'>): Promise<CameraAnswer> {
  await startDetectionProgram();
  const config = withoutSecrets(typed);
  const answer = await sendCameraConfig(config);
  if (answer.isAccepted) {
    const { password, ...camera } = config;
    keepCamera(camera);
    set({ camera, demonstration: null });
  }
  return answer;
}

/** The real lookout was on before the demonstration. */
let ranBefore = false;

/** A drawn picture takes the camera's place. */
export async function demonstrate(picture: string): Promise<void> {
  const { demonstration, running } = now();
  if (!demonstration) ranBefore = running;
  set({ demonstration: picture });
  if (!running) await startLookout();
  await sendCameraConfig({ host: picture, viewAngleDeg: DEMONSTRATED_ANGLE_DEG });
}

/** The sailor's own camera looks out again, if it did before. */
export function endDemonstration() {
  if (ranBefore) set({ demonstration: null });
  else stopLookout();
}

/** Goes on after the page was opened anew: the program has gone on, too. */
export function openLookout(): () => void {
  const stopFollowing = openDetectionProgram();
  let stopWatching: (() => void) | null = null;
  const unsubscribe = onChangeOf(useDetectionProgram, ({ status }) => {
    const runs = status?.state === 'running';
    if (runs) stopWatching ??= watchCamera();
    else {
      stopWatching?.();
      stopWatching = null;
    }
    if (status?.state === 'stopped') endWithProgram();
  });
  return () => {
    stopFollowing();
    unsubscribe();
    stopWatching?.();
    if (now().running) setRunning(false);
  };
}
