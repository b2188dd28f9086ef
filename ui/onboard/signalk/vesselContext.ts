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

const same = (value: number) => value;

/**
 * What the instruments say now, for a language model that is asked about the passage; empty when they say nothing. Old
 * readings are left out: a model takes the last wind of a dead vane for the present one.
 */
export function formatVesselContext(data: InstrumentSnapshot | null | undefined, now: number): string {
  if (!data?.connected) return '';
  const { navigation, environment, batteries, tanks, steering, seenAt } = data;
  const { position, headingTrue } = navigation;
  const { wind } = environment;
  const old = oldReadings(seenAt, now);
  /** A known value in words. */
  const told = (
    path: string,
    name: string,
    value: number | null,
    convert: (value: number) => number,
    decimals: number,
    unit: string,
  ) => (value === null || path in old ? null : `${name}${convert(value).toFixed(decimals)}${unit}`);
  const trueNow = trueWind(data, now);
  const groups = {
    Navigation: [
      position &&
        !('navigation.position' in old) &&
        `Position (lat, lng): ${position.latitude.toFixed(4)}, ${position.longitude.toFixed(4)}`,
      told('navigation.speedOverGround', 'SOG: ', navigation.speedOverGround, msToKnots, 1, ' kts'),
      told('navigation.speedThroughWater', 'STW: ', navigation.speedThroughWater, msToKnots, 1, ' kts'),
      told('navigation.courseOverGroundTrue', 'COG: ', navigation.courseOverGround, radToDeg, 0, '°'),
      told('navigation.headingTrue', 'HDG true: ', headingTrue, radToDeg, 0, '°') ??
        told('navigation.headingMagnetic', 'HDG mag: ', navigation.headingMagnetic, radToDeg, 0, '°'),
    ],
    Wind: [
      told('', 'TWS: ', trueNow?.speedKn ?? null, same, 1, ' kts') ??
        told('environment.wind.speedTrue', 'TWS: ', wind.speedTrue, msToKnots, 1, ' kts'),
      told('', 'TWD: ', trueNow?.fromDeg ?? null, same, 0, '°') ??
        told('environment.wind.directionTrue', 'TWD: ', wind.directionTrue, radToDeg, 0, '°'),
      told('environment.wind.speedApparent', 'AWS: ', wind.speedApparent, msToKnots, 1, ' kts'),
      told('environment.wind.angleApparent', 'AWA: ', wind.angleApparent, radToDeg, 0, '°'),
    ],
    Environment: [
      told(depthPath(seenAt), 'Depth: ', environment.depth, same, 1, 'm'),
      told('environment.outside.pressure', 'Pressure: ', environment.outsidePressure, paToHpa, 0, ' hPa'),
      told(
        'environment.water.temperature',
        'Sea temp: ',
        environment.waterTemperature,
        kelvinToCelsius,
        1,
        '°C',
      ),
      told(
        'environment.outside.temperature',
        'Air temp: ',
        environment.outsideTemperature,
        kelvinToCelsius,
        1,
        '°C',
      ),
    ],
    Batteries: batteries.map(({ id, name, voltage, stateOfCharge }) => {
      const path = `electrical.batteries.${id}`;
      const known = [
        told(`${path}.voltage`, '', voltage, same, 1, 'V'),
        told(`${path}.capacity.stateOfCharge`, '', stateOfCharge, (part) => 100 * part, 0, '%'),
      ].filter(Boolean);
      return known.length > 0 && [name || id, ...known].join(' ');
    }),
    Tanks: tanks.map(({ id, type, currentLevel }) =>
      told(
        `tanks.${id}.currentLevel`,
        `${TANKS[type] ?? type}: `,
        currentLevel,
        (level) => 100 * level,
        0,
        '%',
      ),
    ),
    Autopilot: ['steering.autopilot.state' in old ? null : steering.autopilotState],
  };
  const lines = Object.entries(groups).flatMap(([name, items]) => {
    const known = items.filter(Boolean);
    return known.length ? [`**${name}**: ${known.join(' | ')}`] : [];
  });
  if (lines.length === 0) return '';
  return [
    '## Live Vessel Instruments (Signal K)',
    ...lines,
    '',
    "Use this real-time vessel data to contextualize your analysis. Current instrument readings take precedence over forecast data for the vessel's current position.",
  ].join('\n');
}
