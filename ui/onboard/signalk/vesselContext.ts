import { radToDeg } from '../../../common/angles';
import type { InstrumentSnapshot } from './instrumentSnapshot';
import { trueWind } from './trueWind';
import { kelvinToCelsius, msToKnots, paToHpa } from './units';

const TANKS: Readonly<Record<string, string>> = {
  fuel: 'Fuel',
  freshWater: 'Fresh water',
  blackWater: 'Black water',
  wasteWater: 'Waste water',
};

/** A known value in words. */
const told = (
  name: string,
  value: number | null,
  convert: (value: number) => number,
  decimals: number,
  unit: string,
) => (value === null ? null : `${name}: ${convert(value).toFixed(decimals)}${unit}`);

const same = (value: number) => value;

/** What the instruments say, for a language model that is asked about the passage; empty when they say nothing. */
export function formatVesselContext(data: InstrumentSnapshot | null | undefined, now: number): string {
  if (!data?.connected) return '';
  const { navigation, environment, batteries, tanks, steering } = data;
  const { position, headingTrue } = navigation;
  const { wind } = environment;
  const trueNow = trueWind(data, now);
  const groups = {
    Navigation: [
      position && `Position: ${position.latitude.toFixed(4)}°N, ${position.longitude.toFixed(4)}°E`,
      told('SOG', navigation.speedOverGround, msToKnots, 1, ' kts'),
      told('STW', navigation.speedThroughWater, msToKnots, 1, ' kts'),
      told('COG', navigation.courseOverGround, radToDeg, 0, '°'),
      told('HDG true', headingTrue, radToDeg, 0, '°') ??
        told('HDG mag', navigation.headingMagnetic, radToDeg, 0, '°'),
    ],
    Wind: [
      told('TWS', trueNow?.speedKn ?? null, same, 1, ' kts') ??
        told('TWS', wind.speedTrue, msToKnots, 1, ' kts'),
      told('TWD', trueNow?.fromDeg ?? null, same, 0, '°') ??
        told('TWD', wind.directionTrue, radToDeg, 0, '°'),
      told('AWS', wind.speedApparent, msToKnots, 1, ' kts'),
      told('AWA', wind.angleApparent, radToDeg, 0, '°'),
    ],
    Environment: [
      told('Depth', environment.depth, same, 1, 'm'),
      told('Pressure', environment.outsidePressure, paToHpa, 0, ' hPa'),
      told('Sea temp', environment.waterTemperature, kelvinToCelsius, 1, '°C'),
      told('Air temp', environment.outsideTemperature, kelvinToCelsius, 1, '°C'),
    ],
    Batteries: batteries.map(({ id, name, voltage, stateOfCharge }) =>
      [
        name || id,
        voltage !== null && `${voltage.toFixed(1)}V`,
        stateOfCharge !== null && `${(100 * stateOfCharge).toFixed(0)}%`,
      ]
        .filter(Boolean)
        .join(' '),
    ),
    Tanks: tanks.map(({ type, currentLevel }) =>
      told(TANKS[type] ?? type, currentLevel, (level) => 100 * level, 0, '%'),
    ),
    Autopilot: [steering.autopilotState],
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
