import { angleBetween, degToRad, normalizeAngle180, normalizeAngle360 } from '../../../common/angles';
import { foldLongitude, haversineNm, initialBearingDeg, type LatLng } from '../../../common/sphere';
import { contentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import { estimateHeelAngle } from '../ship/heel';
import type { InstrumentSnapshot } from '../signalk/instrumentSnapshot';
import { celsiusToKelvin, knotsToMs } from '../signalk/units';
import type { SimulationScenario } from './simulationScenarios';
import { simulations } from './simulationTexts';
import { SIM_TIME_FACTOR } from './useSimulatedSignalK';

/** Within this distance a waypoint counts as reached. */
const SIM_WAYPOINT_RADIUS_NM = 0.15;
/** The smallest angle to the wind that the boat can sail. */
const SIM_CLOSE_HAULED_DEG = 45;
/** The largest change of course in one tick. */
const SIM_MAX_TURN_DEG = 18;
/** A tack is completed when the course is this close to the new one. */
const TACKED_DEG = 15;

type Side = 'starboard' | 'port';

/** The simulated boat at one moment. One tick is a real second, in which it sails for `SIM_TIME_FACTOR` seconds. */
export interface SimulatedBoat {
  ticks: number;
  lat: number;
  lng: number;
  course: number;
  heading: number;
  /** Index of the waypoint that it sails to. */
  target: number;
  /** The tack while it beats to windward: the side that the wind comes from. */
  side: Side;
  /**
   * The bearing from the target to the boat, one tick ago. It shows when the boat crosses the layline. Null during a tack, and
   * while the boat isn't beating.
   */
  lastBearing: number | null;
}

type Scenario = Pick<SimulationScenario, 'signalK' | 'simulatedWaypoints' | 'heels'>;

const hasReached = (boat: LatLng, { lat, lng }: LatLng) =>
  haversineNm(boat.lat, boat.lng, lat, lng) <= SIM_WAYPOINT_RADIUS_NM;

/** The boat at the start of a scenario. */
export function launchBoat({ signalK: seed, simulatedWaypoints: waypoints = [] }: Scenario): SimulatedBoat {
  const firstTarget = waypoints.findIndex((waypoint) => !hasReached(seed, waypoint));
  return {
    ticks: 0,
    lat: seed.lat,
    lng: seed.lng,
    course: seed.cog,
    heading: seed.hdg,
    target: firstTarget < 0 ? waypoints.length : firstTarget,
    side: 'starboard',
    lastBearing: null,
  };
}

const otherSide = (side: Side): Side => (side === 'starboard' ? 'port' : 'starboard');

/** Returns the boat after an order to tack. */
export const tacked = (boat: SimulatedBoat): SimulatedBoat => ({
  ...boat,
  side: otherSide(boat.side),
  lastBearing: null,
});

/** A slow sine wave that varies the simulated values. */
const swing = (ticks: number, frequency: number) => Math.sin(frequency * 0.02 * ticks);

const windFrom = ({ signalK }: Scenario, ticks: number) => signalK.twd + 5 * swing(ticks, 0.03);

const speedOverGround = ({ signalK: { sog } }: Scenario, ticks: number) =>
  Math.max(0, sog + swing(ticks, 0.12) * Math.min(0.8, 0.15 * sog));

/** Returns the boat one tick later. It sails to its waypoints, unless an autopilot has been given a heading. */
export function sailOn(
  boat: SimulatedBoat,
  scenario: Scenario,
  orderedHeading: number | null = null,
): SimulatedBoat {
  const { ticks } = boat;
  // On an ordered heading, course and heading keep their present difference.
  const steered =
    orderedHeading === null
      ? steer(boat, scenario, windFrom(scenario, ticks))
      : { boat: { ...boat, lastBearing: null }, wantedCourse: boat.course + orderedHeading - boat.heading };
  const wantedTurn = normalizeAngle180(steered.wantedCourse - boat.course);
  const turn = Math.max(-SIM_MAX_TURN_DEG, Math.min(SIM_MAX_TURN_DEG, wantedTurn));
  const course = normalizeAngle360(boat.course + turn);
  const track = degToRad(course + yaw(ticks));
  const stepDeg = (speedOverGround(scenario, ticks) / 3600 / 60) * SIM_TIME_FACTOR;
  return {
    ...steered.boat,
    ticks: ticks + 1,
    lat: boat.lat + Math.cos(track) * stepDeg,
    lng: foldLongitude(boat.lng + (Math.sin(track) * stepDeg) / Math.cos(degToRad(boat.lat))),
    course,
    heading: normalizeAngle360(boat.heading + turn),
  };
}

/** The angle in degrees by which the waves turn the boat off its course. */
const yaw = (ticks: number) => 3 * swing(ticks, 0.08);

/** Steers straight for the target, or beats towards it and tacks at the layline. */
function steer(boat: SimulatedBoat, { simulatedWaypoints = [] }: Scenario, wind: number) {
  let { target, side } = boat;
  let mark = simulatedWaypoints[target];
  if (!mark) return { boat, wantedCourse: boat.course };
  const next = simulatedWaypoints[target + 1];
  if (next && hasReached(boat, mark)) {
    mark = next;
    target++;
  }
  const markBearing = initialBearingDeg(boat.lat, boat.lng, mark.lat, mark.lng);
  if (angleBetween(markBearing, wind) >= SIM_CLOSE_HAULED_DEG) {
    return { boat: { ...boat, target, lastBearing: null }, wantedCourse: markBearing };
  }
  const headings: Record<Side, number> = {
    starboard: normalizeAngle360(wind - SIM_CLOSE_HAULED_DEG),
    port: normalizeAngle360(wind + SIM_CLOSE_HAULED_DEG),
  };
  const isOnTack = angleBetween(boat.course, headings[side]) <= TACKED_DEG;
  const layline = headings[otherSide(side)] + 180;
  const boatBearing = initialBearingDeg(mark.lat, mark.lng, boat.lat, boat.lng);
  if (isOnTack && boat.lastBearing !== null) {
    const before = normalizeAngle180(boat.lastBearing - layline);
    const now = normalizeAngle180(boatBearing - layline);
    const hasCrossedLayline = before * now < 0 && Math.abs(before) < 90 && Math.abs(now) < 90;
    if (hasCrossedLayline) side = otherSide(side);
  }
  const lastBearing = isOnTack ? boatBearing : null;
  return { boat: { ...boat, target, side, lastBearing }, wantedCourse: headings[side] };
}

const VARIATION_DEG = 2;

/** The heel in radians, positive to starboard. The boat heels away from the wind. */
function heelIn({ heading }: SimulatedBoat, { signalK: { tws } }: Scenario, windDeg: number): number {
  const twa = normalizeAngle180(windDeg - heading);
  return -Math.sign(twa) * degToRad(estimateHeelAngle(tws, Math.abs(twa)));
}

/** The instrument readings of the simulated boat. */
export function instrumentsOf(boat: SimulatedBoat, scenario: Scenario, now: number): InstrumentSnapshot {
  const ticks = boat.ticks - 1; // the tick in which the boat has sailed here
  const wave = (frequency: number) => swing(ticks, frequency);
  const course = normalizeAngle360(boat.course + yaw(ticks));
  const heading = normalizeAngle360(boat.heading + 0.8 * yaw(ticks));
  const sog = speedOverGround(scenario, ticks);
  const wind = windFrom(scenario, ticks);
  const speedTrue = knotsToMs(scenario.signalK.tws + 2 * wave(0.06));
  const angleTrue = degToRad(normalizeAngle180(wind - heading) + 2 * wave(0.05));
  const ahead = speedTrue * Math.cos(angleTrue) + knotsToMs(sog);
  const abeam = speedTrue * Math.sin(angleTrue);
  return {
    connected: true,
    serverName: 'SIMULATION',
    lastUpdate: new Date(now).toISOString(),
    seenAt: {},
    sources: {},
    sensors: {},
    voidSentences: {},
    receivers: {},
    transponder: null,
    positionSince: null,
    positionBeforeLeap: null,
    navigation: {
      position: { latitude: boat.lat, longitude: boat.lng },
      speedOverGround: knotsToMs(sog),
      courseOverGround: degToRad(course),
      headingTrue: degToRad(heading),
      headingMagnetic: degToRad(heading + VARIATION_DEG),
      speedThroughWater: knotsToMs(0.2 * wave(0.1) + sog - 0.3),
      magneticVariation: degToRad(VARIATION_DEG),
      heel: scenario.heels ? heelIn(boat, scenario, wind) : null,
    },
    environment: {
      wind: {
        speedApparent: Math.hypot(ahead, abeam),
        angleApparent: Math.atan2(abeam, ahead),
        speedTrue,
        angleTrue,
        directionTrue: degToRad(wind),
      },
      depth: (scenario.signalK.depth ?? 25) + 3 * wave(0.04),
      waterTemperature: celsiusToKelvin(18 + 1.5 * wave(0.01)),
      outsideTemperature: celsiusToKelvin(22 + 2 * wave(0.012)),
      outsidePressure: 100 * (1013 + 4 * wave(0.008)),
    },
    steering: { autopilotState: sog > 1 ? 'auto' : 'standby', rudderAngle: 0.08 * wave(0.15) },
    batteries: [
      {
        id: '1',
        name: 'Service',
        voltage: 12.8 + 0.3 * wave(0.05),
        current: -2.5 + wave(0.1),
        stateOfCharge: 0.78 + 0.05 * wave(0.02),
      },
      {
        id: '2',
        name: textsIn(contentLanguage())(simulations.engineBattery),
        voltage: 12.3 + 0.4 * wave(0.07),
        current: 0.1,
        stateOfCharge: 0.55 + 0.08 * wave(0.015),
      },
    ],
    engines: [],
    tanks: [
      { id: 'fuel-1', type: 'fuel', currentLevel: Math.max(0, 0.65 - 0.00005 * ticks), capacity: 0.3 },
      { id: 'water-1', type: 'freshWater', currentLevel: Math.max(0, 0.88 - 0.00003 * ticks), capacity: 0.3 },
      { id: 'black-1', type: 'blackWater', currentLevel: Math.min(1, 0.25 + 0.00002 * ticks), capacity: 0.1 },
    ],
  };
}
