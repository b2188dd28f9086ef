/*
 * Lets the language model read the boat's instruments through tools without parameters, each
 * answering with a JSON object. `executeCopilotTool` finds the handler by name and gives it the
 * data along with a reader that blanks outdated values. The handlers convert to knots, degrees,
 * Celsius, litres and percent, and report an unknown value as null instead of guessing. They
 * compute from one `Instruments` object, so answers from several rounds of calls agree with each
 * other. A new tool needs an entry both in `COPILOT_TOOLS` and in `toolHandlers`.
 */
import { radToDeg } from '../../../common/angles';
import { lookUp } from '../../core/i18n/texts';
import { beaufort } from '../../core/i18n/weatherNames';
import type { LlmToolCall } from '../../core/net/languageModel';
import type { LlmToolDefinition } from '../../core/net/toolRounds';
import type { InstrumentSnapshot } from '../../onboard/signalk/instrumentSnapshot';
import { oldReadings } from '../../onboard/signalk/readingAge';
import { cubicMetresToLitres, ifKnown, kelvinToCelsius, msToKnots } from '../../onboard/signalk/units';
import type { CopilotConditions } from './conditions';
import { asLabel, type InstrumentHistorySample } from './instrumentHistory';
import type { Finding } from './ruleBasedAdvice';

/**
 * The empty schema tells the model that there is nothing to fill in. Arguments that it sends
 * nevertheless are ignored, because `executeCopilotTool` reads only the name.
 */
const tool = (name: string, description: string): LlmToolDefinition => ({
  type: 'function',
  function: { name, description, parameters: { type: 'object', properties: {}, required: [] } },
});

/** The tools with which the copilot, a language model that advises during a passage, reads the instruments. */
export const COPILOT_TOOLS: readonly LlmToolDefinition[] = [
  tool('get_navigation', 'Get current navigation data: position, SOG, STW, COG, heading, magnetic variation'),
  tool('get_wind', 'Get current wind data: apparent and true wind speed, angle, direction'),
  tool(
    'get_environment',
    'Get environment sensors: barometric pressure, air/water temperature, depth below keel',
  ),
  tool(
    'get_pressure_trend',
    'Get barometric pressure history and trend over last 60 minutes. Shows rate of change in hPa/hour.',
  ),
  tool('get_batteries', 'Get battery bank status: voltage, current, state of charge for all banks'),
  tool('get_tanks', 'Get tank levels: fuel, freshwater, blackwater — current level and capacity'),
  tool('get_autopilot', 'Get autopilot state and rudder angle'),
  tool(
    'detect_anomalies',
    'Run anomaly detection on all instruments. Checks pressure drop rate, wind shifts, heading/COG divergence, depth shoaling, battery drain, and data staleness.',
  ),
];

/** The data from which the tools' results are computed, all from the moment at which the analysis began. */
export interface Instruments {
  /**
   * Values as the instruments sent them, such as m/s, radians and kelvins, with the time at which
   * each path was last seen.
   */
  data: InstrumentSnapshot;
  /**
   * Its values are already in knots and degrees. Its timestamp is the "now" against which the age
   * of readings is judged.
   */
  sample: InstrumentHistorySample;
  /**
   * The tools use only its `trend`.
   */
  conditions: CopilotConditions;
  /**
   * Found before the model is asked; `detect_anomalies` reports them and computes none itself.
   */
  anomalies: readonly Finding[];
  /** Number of barometer readings in the last three hours. */
  pressureReadings: number;
}

/** Rounds to decimals, halves upwards. */
export const roundTo = (value: number, decimals: number) =>
  Math.round(value * 10 ** decimals) / 10 ** decimals;

/**
 * Converts before rounding. A charge of 0.756 becomes 75.6 and then 76; rounded first, it would
 * become 1 and then 100.
 */
const rounded = (value: number | null, decimals: number, convert = (value: number) => value) =>
  ifKnown(value, (measured) => roundTo(convert(measured), decimals));

/** Returns a function that replaces an outdated value by null, so that the model doesn't take it for a current one. */
function currentValueReader({ seenAt }: InstrumentSnapshot, now: number) {
  // Only the presence of a path counts, not what is stored under it. A path must be spelled as in
  // `seenAt`, or else an outdated value passes as current.
  const old = oldReadings(seenAt, now);
  return <T>(path: string, value: T | null): T | null => (path in old ? null : value);
}
type ReadCurrent = ReturnType<typeof currentValueReader>;

function navigation(
  { data: { navigation }, sample: { sog, stw, cog } }: Instruments,
  readCurrent: ReadCurrent,
) {
  // Latitude and longitude share one path, so they become null together.
  const position = readCurrent('navigation.position', navigation.position);
  // `current_set_kts` is a difference of speeds without a direction: 6.2 over ground and 5.5
  // through the water give 0.7. It is negative when the boat is slower over ground.
  return {
    position: position && { lat: position.latitude, lng: position.longitude },
    sog_kts: sog,
    stw_kts: stw,
    cog_deg: cog,
    heading_true_deg: ifKnown(readCurrent('navigation.headingTrue', navigation.headingTrue), radToDeg),
    heading_mag_deg: ifKnown(readCurrent('navigation.headingMagnetic', navigation.headingMagnetic), radToDeg),
    magnetic_variation_deg: ifKnown(navigation.magneticVariation, radToDeg),
    current_set_kts: sog === null || stw === null ? null : roundTo(sog - stw, 1),
  };
}

function windNow({ data, sample }: Instruments, readCurrent: ReadCurrent) {
  const { wind } = data.environment;
  // `windSpeed` holds the apparent wind when `isApparent` is set. Without this check the model
  // would be told that it is the true wind, and the Beaufort force would be wrong too.
  const trueKn = sample.isApparent ? null : sample.windSpeed;
  return {
    apparent_speed_kts: rounded(
      readCurrent('environment.wind.speedApparent', wind.speedApparent),
      1,
      msToKnots,
    ),
    apparent_angle_deg: rounded(
      readCurrent('environment.wind.angleApparent', wind.angleApparent),
      0,
      radToDeg,
    ),
    true_speed_kts: rounded(trueKn, 1),
    true_angle_deg: rounded(readCurrent('environment.wind.angleTrueWater', wind.angleTrue), 0, radToDeg),
    true_direction_deg: rounded(sample.windDir, 0),
    beaufort: ifKnown(trueKn, (speed) => beaufort(speed).force),
  };
}

function environmentNow({ data: { environment }, sample }: Instruments, readCurrent: ReadCurrent) {
  // Checks the age, converts and rounds, in that order: 288.15 K becomes 15.
  const celsius = (path: string, value: number | null) =>
    rounded(readCurrent(path, value), 1, kelvinToCelsius);
  return {
    pressure_hpa: rounded(sample.pressure, 1),
    air_temp_c: celsius('environment.outside.temperature', environment.outsideTemperature),
    water_temp_c: celsius('environment.water.temperature', environment.waterTemperature),
    depth_m: rounded(sample.depth, 1),
  };
}

/**
 * Takes hPa per hour. The limits themselves belong to the milder name: -0.5 is steady and -2 is
 * falling. The rate comes unrounded, so -2.004 is a rapid fall although the model sees -2.
 */
function trendName(rate: number): string {
  if (rate < -0.5) return rate < -2 ? 'rapid_fall' : 'falling';
  if (rate > 0.5) return rate > 2 ? 'rapid_rise' : 'rising';
  return 'steady';
}

function pressureTrendNow({ conditions: { trend }, pressureReadings }: Instruments) {
  // The trend is also null while the current pressure is unknown, so `readings` can be above zero
  // here.
  if (!trend) return { trend: 'insufficient_data', readings: pressureReadings };
  return {
    current_hpa: roundTo(trend.hpa, 1),
    rate_hpa_per_hour: roundTo(trend.ratePerHour, 2),
    three_hour_change_hpa: rounded(trend.threeHourChange, 1),
    trend: trendName(trend.ratePerHour),
    samples: trend.readings,
    span_minutes: roundTo(trend.spanMs / 60_000, 0),
  };
}

const batteries = ({ data }: Instruments, readCurrent: ReadCurrent) => ({
  batteries: data.batteries.map(({ id, name, voltage, current, stateOfCharge }) => {
    // Built from the raw id, since `seenAt` knows nothing of the form that `asLabel` returns. Each
    // value has its own path, so an old voltage becomes null while a fresh current stays.
    const path = `electrical.batteries.${id}`;
    return {
      id: asLabel(id),
      name: asLabel(name),
      voltage: rounded(readCurrent(`${path}.voltage`, voltage), 1),
      current_a: rounded(readCurrent(`${path}.current`, current), 1),
      soc_pct: rounded(readCurrent(`${path}.capacity.stateOfCharge`, stateOfCharge), 0, (part) => 100 * part),
    };
  }),
});

/**
 * Levels are fractions and capacities cubic metres: 0.42 becomes 42 percent, and 0.2 becomes 200
 * litres. Only the level is a reading that ages.
 */
const tanks = ({ data }: Instruments, readCurrent: ReadCurrent) => ({
  tanks: data.tanks.map(({ id, type, currentLevel, capacity }) => ({
    id: asLabel(id),
    type: asLabel(type),
    level_pct: rounded(readCurrent(`tanks.${id}.currentLevel`, currentLevel), 0, (part) => 100 * part),
    capacity_liters: rounded(capacity, 0, cubicMetresToLitres),
  })),
});

function autopilot({ data: { steering } }: Instruments, readCurrent: ReadCurrent) {
  const state = readCurrent('steering.autopilot.state', steering.autopilotState);
  return {
    state: state && asLabel(state),
    rudder_angle_deg: rounded(readCurrent('steering.rudderAngle', steering.rudderAngle), 1, radToDeg),
  };
}

function anomalyReport({ anomalies, sample }: Instruments) {
  // Without these, an empty list of findings could merely mean that a sensor is missing.
  const notMeasured = [
    ...(sample.windSpeed === null || sample.isApparent ? ['true wind'] : []),
    ...(sample.pressure === null ? ['pressure'] : []),
  ];
  // Findings take precedence in `status`. With no findings and only apparent wind, it is
  // `not_all_measured`, and `not_measured` lists the true wind. That key is left out when nothing
  // is missing.
  const isNominal = anomalies.length === 0 && notMeasured.length === 0;
  return {
    anomaly_count: anomalies.length,
    anomalies: anomalies.map(({ about, severity, text, value }) => ({
      instrument: about.split(' ')[0],
      level: severity,
      message: lookUp(text, 'en'),
      value: ifKnown(value, (figure) => roundTo(figure, 1)),
    })),
    status: anomalies.length > 0 ? 'anomalies_detected' : isNominal ? 'all_nominal' : 'not_all_measured',
    ...(notMeasured.length > 0 && { not_measured: notMeasured }),
  };
}

/**
 * The keys must equal the names in `COPILOT_TOOLS`; a tool offered there without a handler here
 * answers with an error.
 */
const toolHandlers: Readonly<Record<string, (instruments: Instruments, readCurrent: ReadCurrent) => object>> =
  {
    get_navigation: navigation,
    get_wind: windNow,
    get_environment: environmentNow,
    get_pressure_trend: pressureTrendNow,
    get_batteries: batteries,
    get_tanks: tanks,
    get_autopilot: autopilot,
    detect_anomalies: anomalyReport,
  };

/** Runs a tool call of the model and returns the result as JSON. */
export function executeCopilotTool({ function: { name } }: LlmToolCall, instruments: Instruments): string {
  // The model can make up names. A plain lookup of "toString" would find the function that every
  // object inherits.
  const handler = Object.hasOwn(toolHandlers, name) ? toolHandlers[name] : undefined;
  // Ages count from the sample's time, not the clock. Otherwise values that were fresh when the
  // analysis began would turn null during slow rounds.
  const result = handler?.(instruments, currentValueReader(instruments.data, instruments.sample.timestamp));
  // An unknown name yields an error as the result instead of an exception, so the exchange goes on
  // and the model can choose another tool.
  return JSON.stringify(result ?? { error: `Unknown tool: ${name}` });
}
