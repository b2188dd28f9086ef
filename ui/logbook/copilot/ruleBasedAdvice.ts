import { angleBetween, normalizeAngle180 } from '../../../common/angles';
import { HOUR_MS } from '../../../common/utcTime';
import { formatNumber } from '../../core/i18n/format';
import { inBothLanguages, lookUp, type Message, type Text } from '../../core/i18n/texts';
import { meanDirection } from '../../core/net/forecastPoint';
import { TROPICS_DEG } from '../../weather/alertThresholds';
import { logbook } from '../texts';
import {
  type CopilotConditions,
  isAtRest,
  meanOf,
  type Observations,
  type SourcedValue,
  tenMinutesBefore,
  UNDER_WAY_KN,
  valuesOf,
  WINDOW_MS,
} from './conditions';
import { advice as texts } from './copilotTexts';
import type { InstrumentHistorySample } from './instrumentHistory';
import { type Sensor, SHALLOW_M, silentSensors } from './silentSensors';

export type Severity = 'info' | 'caution' | 'warning';

/** The `about` of a finding on a silent sensor begins with this. */
const SILENT_SENSOR_PREFIX = 'lost ';
/** Findings on silent sensors that `Judgement.doubt` names already. */
const NAMED_AS_UNKNOWN = ['wind', 'pressure', 'position'].map((sensor) => SILENT_SENSOR_PREFIX + sensor);
/** Whether `Judgement.doubt` already names what this finding reports. */
export const isNamedAsUnknown = ({ about }: Pick<Finding, 'about'>) => NAMED_AS_UNKNOWN.includes(about);

/** Something that the rules have found. */
export interface Finding {
  /** Its subject. There is at most one finding for each. */
  about: string;
  severity: Severity;
  text: Message;
  /** The main figure in the text. */
  value?: number;
}

/** The result of the rules. */
export interface Judgement {
  /** Worst first. */
  findings: readonly Finding[];
  /** Says why conditions aren't called good though nothing was found, such as a missing measurement. Null without such a reason. */
  doubt: Message | null;
  /** Says that conditions are good. Null if there are findings or doubts. */
  nominal: Message | null;
}

const RANK: Record<Severity, number> = { info: 0, caution: 1, warning: 2 };
export const isWorse = (severity: Severity, than: Severity) => RANK[severity] > RANK[than];

export const worstOf = (findings: readonly Pick<Finding, 'severity'>[]): Severity =>
  findings.reduce<Severity>((worst, { severity }) => (isWorse(severity, worst) ? severity : worst), 'info');

/** Fills in a text in both languages. Numbers are given as [value, decimals]. */
const writeFinding = (
  text: Text,
  values: Record<string, readonly [number, number] | Message> = {},
): Message =>
  inBothLanguages((language) => {
    const formattedValues = Object.entries(values).map(([name, value]) => {
      const isNumber = typeof value === 'object' && 'length' in value;
      return [name, isNumber ? formatNumber(value[0] + 0, value[1], language) : value]; // + 0 turns -0 into 0
    });
    return lookUp(text, language, Object.fromEntries(formattedValues));
  });

/** Returns the source of a value as " (forecast)" or " (apparent)"; empty if it is a true wind or pressure measured on board. */
const origin = (from: SourcedValue['from']): Message => {
  const [english = '', french = ''] = from ? logbook[from] : [];
  return { text: from ? [` (${english})`, ` (${french})`] : ['', ''] };
};

const STRONG_KN = 25;
const NEAR_GALE_KN = 30;
const REEF_KN = 20;
const CALM_KN = 5;
const CLOSE_HAULED_DEG = 45;
/** No boat sails closer to the wind. With a smaller angle it is under engine or at anchor. */
const HEAD_TO_WIND_DEG = 20;
const MIN_POLAR_SHARE = 0.6;

function checkWind(conditions: CopilotConditions): Finding[] {
  const { windSpeed, steadyWindKn, speedKts, isUnderEngine } = conditions;
  if (windSpeed === null || steadyWindKn === null) return [];
  const from = origin(windSpeed.from);
  if (steadyWindKn > NEAR_GALE_KN) {
    const text = writeFinding(isAtRest(conditions) ? texts.galeAtRest : texts.gale, { from });
    return [{ about: 'wind', severity: 'warning', text, value: steadyWindKn }];
  }
  if (steadyWindKn > REEF_KN && !isAtRest(conditions)) {
    const text = writeFinding(texts.reef, { wind: [steadyWindKn, 0], from });
    return [{ about: 'wind', severity: 'caution', text, value: steadyWindKn }];
  }
  const isBecalmed = speedKts !== null && speedKts < UNDER_WAY_KN && !isAtRest(conditions) && !isUnderEngine;
  return windSpeed.value < CALM_KN && isBecalmed
    ? [{ about: 'wind', severity: 'info', text: writeFinding(texts.calm) }]
    : [];
}

function checkTrim(conditions: CopilotConditions): Finding[] {
  const { twa, steadyWindKn, speedKts, speedThroughWater, expectedPolarSpeed, isUnderEngine } = conditions;
  const isSailing = !isUnderEngine && (speedThroughWater ?? speedKts ?? UNDER_WAY_KN) >= UNDER_WAY_KN;
  if (!isSailing || isAtRest(conditions)) return [];
  const findings: Finding[] = [];
  const isCloseHauled = twa !== null && twa > HEAD_TO_WIND_DEG && twa < CLOSE_HAULED_DEG;
  if (isCloseHauled && (steadyWindKn ?? 0) > STRONG_KN)
    findings.push({ about: 'closeHauled', severity: 'warning', text: writeFinding(texts.closeHauled) });
  if (expectedPolarSpeed === null || speedThroughWater === null) return findings;
  if (speedThroughWater < MIN_POLAR_SHARE * expectedPolarSpeed) {
    const speeds = { speed: [speedThroughWater, 1], expected: [expectedPolarSpeed, 1] } as const;
    findings.push({ about: 'speed', severity: 'info', text: writeFinding(texts.slow, speeds) });
  }
  return findings;
}

const LOW_HPA = 1005;
const MAX_STEADY_CHANGE_HPA = 2;

function checkLowPressure({ pressure, trend, position }: CopilotConditions): Finding[] {
  if (!pressure || pressure.value >= LOW_HPA) return [];
  const text = writeFinding(texts.lowPressure, {
    pressure: [pressure.value, 0],
    from: origin(pressure.from),
  });
  const isTropical = position === null || Math.abs(position.lat) < TROPICS_DEG;
  const change = trend?.threeHourChange ?? null;
  const isSteady =
    pressure.from === 'forecast' || (change !== null && Math.abs(change) <= MAX_STEADY_CHANGE_HPA);
  const severity = isSteady && !isTropical ? 'info' : 'caution';
  return [{ about: 'lowPressure', severity, text, value: pressure.value }];
}

function checkBarometer({ trend }: CopilotConditions): Finding[] {
  if (!trend) return [];
  const { fall, ratePerHour } = trend;
  const rate = [ratePerHour, 1] as const;
  const finding = (severity: Severity, text: Message, value: number) => [
    { about: 'barometer', severity, text, value },
  ];
  if (ratePerHour < -3) return finding('warning', writeFinding(texts.storm, { rate }), ratePerHour);
  if (fall < -3) return finding('warning', writeFinding(texts.pressureDrop, { difference: [fall, 1] }), fall);
  return ratePerHour < -1
    ? finding('caution', writeFinding(texts.pressureFalling, { rate }), ratePerHour)
    : [];
}

const MAX_TURN_DEG = 15;

/** Returns the mean of successive directions. Null if there are too few or they are still turning. */
function settledDirection(directions: readonly number[]): number | null {
  const half = directions.length / 2;
  const [before, after] = [directions.slice(0, half), directions.slice(half)].map(meanDirection);
  if (half < 3 || before == null || after == null || angleBetween(before, after) > MAX_TURN_DEG) return null;
  return meanDirection(directions);
}

const SHIFT_OVER_MS = 30 * 60_000;
/** In lighter wind the vane swings at random. */
const MIN_VANE_WIND_KN = 6;

/** Compares the mean direction of the true wind with that of half an hour ago. */
function checkWindShift({ now, history }: Observations): Finding[] {
  const [after, before] = [now, now - SHIFT_OVER_MS].map((endMs) => {
    const samples = tenMinutesBefore(history, endMs).filter(({ isApparent }) => !isApparent);
    const winds = valuesOf(samples, 'windSpeed');
    const directions = valuesOf(samples, 'windDir');
    return (meanOf(winds) ?? 0) >= MIN_VANE_WIND_KN ? settledDirection(directions) : null;
  });
  if (after == null || before == null) return [];
  const shift = normalizeAngle180(after - before);
  if (Math.abs(shift) <= 30) return [];
  const text = writeFinding(texts.shift, {
    shift: [Math.abs(shift), 0],
    minutes: [SHIFT_OVER_MS / 60_000, 0],
    turn: { text: shift > 0 ? texts.veering : texts.backing },
  });
  const severity = Math.abs(shift) > 60 ? 'warning' : 'caution';
  return [{ about: 'wind_vane', severity, text, value: shift }];
}

/** Compares heading and course over ground. Ignores short differences during a tack, and a boat that isn't under way. */
function checkHeading({ now, history }: Observations): Finding[] {
  const recent = tenMinutesBefore(history, now);
  const offsets = recent.flatMap(({ heading, cog, sog, stw }) =>
    heading === null || cog === null || sog === null || Math.min(sog, stw ?? sog) < UNDER_WAY_KN
      ? []
      : normalizeAngle180(cog - heading),
  );
  const offset = offsets.length < recent.length / 2 ? null : settledDirection(offsets);
  const divergence = Math.abs(normalizeAngle180(offset ?? 0));
  if (divergence <= 20) return [];
  const text = writeFinding(texts.divergence, { divergence: [divergence, 0] });
  return [
    { about: 'compass_gps', severity: divergence > 40 ? 'warning' : 'caution', text, value: divergence },
  ];
}

const SHOALING_OVER_MS = 3 * 60_000;

/** Returns the last three depths before a time. A false echo, such as a fish, doesn't last for three. */
function soundingsTo(history: readonly InstrumentHistorySample[], endMs: number): number[] {
  const depths = history
    .filter(({ timestamp }) => timestamp <= endMs && endMs - timestamp < SHOALING_OVER_MS)
    .flatMap(({ depth }) => depth ?? []);
  return depths.length < 3 ? [] : depths.slice(-3);
}

function checkDepth({ now, history }: Observations): Finding[] {
  const depths = soundingsTo(history, now);
  const before = soundingsTo(history, now - SHOALING_OVER_MS);
  if ((history.at(-1)?.depth ?? null) === null || depths.length === 0 || before.length === 0) return [];
  const depth = Math.max(...depths);
  const lost = Math.min(...before) - depth;
  if (lost <= 5 || depth >= SHALLOW_M) return [];
  const text = writeFinding(texts.shoaling, { depth: [depth, 1], lost: [lost, 1] });
  return [{ about: 'depth_sounder', severity: depth < 10 ? 'warning' : 'caution', text, value: depth }];
}

/** Voltage of a full 12 V battery at rest. A higher one comes from the charger. */
const RESTING_V = 12.9;
/** Voltage of an empty 12 V battery. */
const EMPTY_V = 12;
/** A sensor that reports less isn't connected to such a battery. */
const MIN_BATTERY_V = 8;
const BATTERY_OVER_MS = 30 * 60_000;
/** Charge of a nearly empty battery. */
const LOW_CHARGE = 0.2;

/** Checks the charge where it is measured, otherwise the voltage. */
function checkBatteries(observed: Observations): Finding[] {
  const isLow = ({ charge }: InstrumentHistorySample['batteries'][number]) =>
    charge !== null && charge < LOW_CHARGE;
  const low = (observed.history.at(-1)?.batteries ?? [])
    .filter(isLow)
    .map(({ id, name, charge }): Finding => {
      const percent = 100 * (charge ?? 0);
      const text = writeFinding(texts.chargeLow, { name, charge: [percent, 0] });
      return { about: `battery ${id}`, severity: 'warning', text, value: percent };
    });
  const others = checkVoltages(observed).filter(({ about }) =>
    low.every((finding) => finding.about !== about),
  );
  return [...low, ...others];
}

/** Compares means of ten minutes, because a windlass lowers the voltage for a moment. */
function checkVoltages({ now, history }: Observations): Finding[] {
  const first = history[0];
  const spanMs = first ? now - first.timestamp : 0;
  if (!first || spanMs < WINDOW_MS) return [];
  const meanVoltage = (samples: readonly InstrumentHistorySample[], batteryId: string) =>
    meanOf(samples.flatMap(({ batteries }) => batteries.find(({ id }) => id === batteryId)?.voltage ?? []));
  return (history.at(-1)?.batteries ?? []).flatMap(({ id, name }): Finding[] => {
    const voltage = meanVoltage(tenMinutesBefore(history, now), id);
    const before = meanVoltage(tenMinutesBefore(history, first.timestamp + WINDOW_MS), id) ?? voltage;
    if (voltage === null || before === null || voltage < MIN_BATTERY_V) return [];
    const batteriesInSeries = Math.max(1, Math.round(before / 13)); // 2 for a 24 V bank
    const drop = Math.min(before, RESTING_V * batteriesInSeries) - voltage;
    const isDraining = spanMs >= BATTERY_OVER_MS && drop > 0.5 * batteriesInSeries;
    const isEmpty = voltage < EMPTY_V * batteriesInSeries;
    if (!isDraining && !isEmpty) return [];
    const text = isDraining
      ? writeFinding(texts.battery, { name, voltage: [voltage, 1], drop: [drop, 1] })
      : writeFinding(texts.batteryEmpty, { name, voltage: [voltage, 1] });
    return [{ about: `battery ${id}`, severity: isEmpty ? 'warning' : 'caution', text, value: voltage }];
  });
}

const STALE_MS = 2 * 60_000;
const LONG_STALE_MS = 5 * 60_000;

const joinList = (items: readonly Message[]): Message | null =>
  items.reduce<Message | null>(
    (list, item) => (list ? writeFinding(texts.and, { one: list, other: item }) : item),
    null,
  );

/** After this time a silent sensor counts as switched off or broken, and the finding becomes less severe. */
const GIVEN_UP_MS = 12 * HOUR_MS;

const NAMES: Readonly<Record<Sensor, Text>> = {
  wind: texts.trueWind,
  pressure: texts.pressure,
  position: texts.position,
  heading: texts.heading,
  depth: texts.depth,
  batteries: texts.batteries,
};

/** Reports all instruments as silent, or else each silent sensor. */
function checkSilence({ now, lastValueAt, lastHeard, position }: Observations): Finding[] {
  const staleMs = lastValueAt === null ? 0 : now - lastValueAt;
  // Pressure and voltage may be sent only every few minutes, so they alone don't show that the instruments are silent.
  const hadFastSensors = [lastHeard.wind, lastHeard.position, lastHeard.depth, lastHeard.heading].some(
    (time) => time !== undefined,
  );
  if (staleMs > STALE_MS && hadFastSensors) {
    const minutes = Math.round(staleMs / 60_000);
    const severity = staleMs > LONG_STALE_MS ? 'warning' : 'caution';
    const text = writeFinding(texts.stale, { minutes: [minutes, 0] });
    return [{ about: 'signalk_server', severity, text, value: minutes }];
  }
  return silentSensors(lastHeard, now).flatMap(({ sensor, heardAt }): Finding[] => {
    if (sensor === 'position' && position) return []; // known from another receiver
    const text = writeFinding(texts.lost, { what: { text: NAMES[sensor] } });
    const severity = now - heardAt > GIVEN_UP_MS ? 'info' : 'caution';
    return [{ about: `${SILENT_SENSOR_PREFIX}${sensor}`, severity, text }];
  });
}

/** Returns the name of a value that isn't measured, with the forecast or apparent value if there is one. Empty for a measured value. */
function unmeasured(name: Text, sourcedValue: SourcedValue | null, unit: string): Message[] {
  if (sourcedValue && !sourcedValue.from) return [];
  if (!sourcedValue?.from) return [{ text: name }];
  const value = inBothLanguages((language) => `${formatNumber(sourcedValue.value, 0, language)} ${unit}`);
  return [
    writeFinding(texts.by, { what: { text: name }, from: { text: logbook[sourcedValue.from] }, value }),
  ];
}

/** The rules on instruments, which the language model can also call as a tool. */
export const detectAnomalies = (observed: Observations, conditions: CopilotConditions): Finding[] => [
  ...checkBarometer(conditions),
  ...checkWindShift(observed),
  ...checkHeading(observed),
  ...checkDepth(observed),
  ...checkBatteries(observed),
  ...checkSilence(observed),
];

function checkWayAhead({ ahead }: Observations): Finding[] {
  if (!ahead || ahead === 'unknown') return [];
  const severity = ahead.severity === 'danger' ? 'warning' : 'caution';
  return [{ about: 'way_ahead', severity, text: writeFinding(texts.ahead, { what: ahead.text }) }];
}

/**
 * Returns what speaks against calling conditions good, though all is measured and nothing was found. Null if nothing does.
 */
function doubtOf(
  { isAlarmed, history, keelM, ahead }: Observations,
  conditions: CopilotConditions,
): Message | null {
  if (isAlarmed) return { text: texts.alarmed };
  const depth = history.at(-1)?.depth ?? null;
  const isResting = isAtRest(conditions);
  if (depth !== null && depth < (isResting ? keelM : 2 * keelM))
    return writeFinding(texts.shallow, { depth: [depth, 1] });
  return ahead === 'unknown' && !isResting ? { text: texts.aheadUnknown } : null;
}

/** Applies all rules to the boat's situation. */
export function ruleBasedAdvice(observed: Observations, conditions: CopilotConditions): Judgement {
  const findings = [
    ...checkTrim(conditions),
    ...checkLowPressure(conditions),
    ...checkWind(conditions),
    ...detectAnomalies(observed, conditions),
    ...checkWayAhead(observed),
  ].sort((a, b) => RANK[b.severity] - RANK[a.severity]);
  const missing = joinList([
    ...unmeasured(texts.trueWind, conditions.windSpeed, 'kts'),
    ...unmeasured(texts.pressure, conditions.pressure, 'hPa'),
    ...(conditions.position ? [] : [{ text: texts.position }]),
  ]);
  const isGood = missing === null && findings.length === 0;
  const doubt = isGood
    ? doubtOf(observed, conditions)
    : missing && writeFinding(texts.unknown, { what: missing });
  return {
    findings,
    doubt,
    nominal: isGood && !doubt ? { text: isAtRest(conditions) ? texts.nominalAtRest : texts.nominal } : null,
  };
}
