import { radToDeg } from '../../../common/angles';
import type { InstrumentSnapshot } from './instrumentSnapshot';
import { depthPath, oldReadings } from './readingAge';
import { trueWind } from './trueWind';
import { kelvinToCelsius, msToKnots, paToHpa } from './units';

const TANKS: Readonly<Record<string, string>> = {
  fuel: 'Fuel',
  freshWater: 'Fresh water',
  blackWater: 'Black water',
  wasteWater: 'Waste water',
};

const knots = (metresPerSecond: number) => `${msToKnots(metresPerSecond).toFixed(1)} kts`;
const degrees = (radians: number) => `${radToDeg(radians).toFixed(0)}°`;
const celsius = (kelvin: number) => `${kelvinToCelsius(kelvin).toFixed(1)}°C`;
const percent = (fraction: number) => `${(100 * fraction).toFixed(0)}%`;

/** Formats the value under a Signal K path; null when it is unknown or old. */
type Format = (path: string, value: number | null, format: (value: number) => string) => string | null;

/**
 * Returns the current instrument readings as text for a language model's prompt. Empty if there are none. Old readings are left
 * out, because the model would take the last wind of a broken vane for the current one.
 */
export function formatVesselContext(data: InstrumentSnapshot | null | undefined, now: number): string {
  if (!data?.connected) return '';
  const old = oldReadings(data.seenAt, now);
  const format: Format = (path, value, formatValue) =>
    value === null || path in old ? null : formatValue(value);
  const groups = {
    Navigation: navigationFigures(data, format, 'navigation.position' in old),
    Wind: windFigures(data, format, now),
    Environment: environmentFigures(data, format),
    Batteries: batteryFigures(data, format),
    Tanks: data.tanks.map(({ id, type, currentLevel }) =>
      format(
        `tanks.${id}.currentLevel`,
        currentLevel,
        (level) => `${TANKS[type] ?? type}: ${percent(level)}`,
      ),
    ),
    Autopilot: ['steering.autopilot.state' in old ? null : data.steering.autopilotState],
  };
  const lines = Object.entries(groups).flatMap(([name, figures]) => {
    const knownFigures = figures.filter(Boolean);
    return knownFigures.length ? [`**${name}**: ${knownFigures.join(' | ')}`] : [];
  });
  if (lines.length === 0) return '';
  return [
    '## Live Vessel Instruments (Signal K)',
    ...lines,
    '',
    "Use this real-time vessel data to contextualize your analysis. Current instrument readings take precedence over forecast data for the vessel's current position.",
  ].join('\n');
}

function navigationFigures({ navigation }: InstrumentSnapshot, format: Format, isPositionOld: boolean) {
  const { position, speedOverGround, speedThroughWater, courseOverGround } = navigation;
  return [
    position &&
      !isPositionOld &&
      `Position (lat, lng): ${position.latitude.toFixed(4)}, ${position.longitude.toFixed(4)}`,
    format('navigation.speedOverGround', speedOverGround, (speed) => `SOG: ${knots(speed)}`),
    format('navigation.speedThroughWater', speedThroughWater, (speed) => `STW: ${knots(speed)}`),
    format('navigation.courseOverGroundTrue', courseOverGround, (course) => `COG: ${degrees(course)}`),
    format('navigation.headingTrue', navigation.headingTrue, (heading) => `HDG true: ${degrees(heading)}`) ??
      format(
        'navigation.headingMagnetic',
        navigation.headingMagnetic,
        (heading) => `HDG mag: ${degrees(heading)}`,
      ),
  ];
}

function windFigures(data: InstrumentSnapshot, format: Format, now: number) {
  const { speedTrue, directionTrue, speedApparent, angleApparent } = data.environment.wind;
  const wind = trueWind(data, now);
  return [
    wind
      ? `TWS: ${wind.speedKn.toFixed(1)} kts`
      : format('environment.wind.speedTrue', speedTrue, (speed) => `TWS: ${knots(speed)}`),
    wind
      ? `TWD: ${wind.fromDeg.toFixed(0)}°`
      : format('environment.wind.directionTrue', directionTrue, (direction) => `TWD: ${degrees(direction)}`),
    format('environment.wind.speedApparent', speedApparent, (speed) => `AWS: ${knots(speed)}`),
    format('environment.wind.angleApparent', angleApparent, (angle) => `AWA: ${degrees(angle)}`),
  ];
}

function environmentFigures({ environment, seenAt }: InstrumentSnapshot, format: Format) {
  const { depth, outsidePressure, waterTemperature, outsideTemperature } = environment;
  return [
    format(depthPath(seenAt), depth, (metres) => `Depth: ${metres.toFixed(1)}m`),
    format(
      'environment.outside.pressure',
      outsidePressure,
      (pascal) => `Pressure: ${paToHpa(pascal).toFixed(0)} hPa`,
    ),
    format('environment.water.temperature', waterTemperature, (kelvin) => `Sea temp: ${celsius(kelvin)}`),
    format('environment.outside.temperature', outsideTemperature, (kelvin) => `Air temp: ${celsius(kelvin)}`),
  ];
}

function batteryFigures({ batteries }: InstrumentSnapshot, format: Format) {
  return batteries.map(({ id, name, voltage, stateOfCharge }) => {
    const path = `electrical.batteries.${id}`;
    const figures = [
      format(`${path}.voltage`, voltage, (volts) => `${volts.toFixed(1)}V`),
      format(`${path}.capacity.stateOfCharge`, stateOfCharge, percent),
    ].filter(Boolean);
    return figures.length > 0 && [name || id, ...figures].join(' ');
  });
}
