import { angleBetween, normalizeAngle180 } from '../../../common/angles';
import { HOUR_MS } from '../../../common/utcTime';
import { formatNumber } from '../../core/i18n/format';
import { inBothLanguages, lookUp, type Message, type Text } from '../../core/i18n/texts';
import { meanDirection } from '../../core/net/forecastPoint';
import { logbook } from '../texts';
import {
  type CopilotConditions,
  isAtRest,
  type Known,
  meanOf,
  type Observations,
  tenMinutesTo,
  UNDER_WAY_KN,
  valuesOf,
  WINDOW_MS,
} from './conditions';
import { advice as texts } from './copilotTexts';
import type { InstrumentHistorySample } from './instrumentHistory';
import { type Sensor, SHALLOW_M, silentSensors } from './silence';

export type Severity = 'info' | 'caution' | 'warning';

/** What a finding about a silent sensor begins with. */
const LOST = 'lost ';
/** Sensors whose silence is told among all that isn't measured. */
const NAMED_AS_UNKNOWN = ['wind', 'pressure', 'position'].map((sensor) => LOST + sensor);
export const isNamedAsUnknown = ({ about }: Pick<Finding, 'about'>) => NAMED_AS_UNKNOWN.includes(about);

/** One thing that the rules have to say. */
export interface Finding {
  /** Its subject. Of each there is one finding, which can become worse. */
  about: string;
  severity: Severity;
  text: Message;
  /** The figure that the text tells. */
  value?: number;
}

export interface Judgement {
  /** The worst first. */
  findings: readonly Finding[];
  /** What has to be measured before conditions can be called good, and isn't; null when nothing is missing. */
  unknown: Message | null;
  /** Said when there is nothing else to say. */
  nominal: Message | null;
}

const RANK: Record<Severity, number> = { info: 0, caution: 1, warning: 2 };
export const isWorse = (one: Severity, other: Severity) => RANK[one] > RANK[other];

export const worstOf = (findings: readonly Pick<Finding, 'severity'>[]): Severity =>
  findings.reduce<Severity>((worst, { severity }) => (isWorse(severity, worst) ? severity : worst), 'info');

/** A text with its figures rounded to so many decimals, in both languages: kept as it was told. */
const told = (text: Text, values: Record<string, readonly [number, number] | Message> = {}): Message =>
  inBothLanguages((language) => {
    const written = Object.entries(values).map(([name, value]) => [
      name,
      typeof value === 'object' && 'length' in value ? formatNumber(value[0] + 0, value[1], language) : value,
    ]);
    return lookUp(text, language, Object.fromEntries(written));
  });

const origin = (from: Known['from']): Message => {
  const [english = '', french = ''] = from ? logbook[from] : [];
  return { text: from ? [` (${english})`, ` (${french})`] : ['', ''] };
};

const STRONG_KN = 25;
const GALE_KN = 30;
const REEF_KN = 20;
const CALM_KN = 5;
const CLOSE_HAULED_DEG = 45;
/** Closer to the wind nobody sails: she motors, or lies at anchor. */
const HEAD_TO_WIND_DEG = 20;
const LEAST_OF_POLAR = 0.6;

function aboutWind(conditions: CopilotConditions): Finding[] {
  const { windSpeed, steadyWindKn, speedKts, isUnderEngine } = conditions;
  if (windSpeed === null || steadyWindKn === null) return [];
  const from = origin(windSpeed.from);
  if (steadyWindKn > GALE_KN) {
    const text = told(isAtRest(conditions) ? texts.galeAtRest : texts.gale, { from });
    return [{ about: 'wind', severity: 'warning', text, value: steadyWindKn }];
  }
  if (steadyWindKn > REEF_KN && !isAtRest(conditions)) {
    const text = told(texts.reef, { wind: [steadyWindKn, 0], from });
    return [{ about: 'wind', severity: 'caution', text, value: steadyWindKn }];
  }
  const isBecalmed = speedKts !== null && speedKts < UNDER_WAY_KN && !isAtRest(conditions) && !isUnderEngine;
  return windSpeed.value < CALM_KN && isBecalmed
    ? [{ about: 'wind', severity: 'info', text: told(texts.calm) }]
    : [];
}

function aboutTrim(conditions: CopilotConditions): Finding[] {
  const { twa, steadyWindKn, speedKts, speedThroughWater, expectedPolarSpeed, isUnderEngine } = conditions;
  const isSailing = !isUnderEngine && (speedThroughWater ?? speedKts ?? UNDER_WAY_KN) >= UNDER_WAY_KN;
  if (!isSailing || isAtRest(conditions)) return [];
  const findings: Finding[] = [];
  const isCloseHauled = twa !== null && twa > HEAD_TO_WIND_DEG && twa < CLOSE_HAULED_DEG;
  if (isCloseHauled && (steadyWindKn ?? 0) > STRONG_KN)
    findings.push({ about: 'closeHauled', severity: 'warning', text: told(texts.closeHauled) });
  if (expectedPolarSpeed === null || speedThroughWater === null) return findings;
  if (speedThroughWater < LEAST_OF_POLAR * expectedPolarSpeed) {
    const speeds = { speed: [speedThroughWater, 1], expected: [expectedPolarSpeed, 1] } as const;
    findings.push({ about: 'speed', severity: 'info', text: told(texts.slow, speeds) });
  }
  return findings;
}

const LOW_HPA = 1005;
/** Nearer to the equator only storms have such a pressure; farther off it can be that of every day. */
const TROPICS_DEG = 30;
const STEADY_HPA = 2;

function aboutLowPressure({ pressure, trend, position }: CopilotConditions): Finding[] {
  if (!pressure || pressure.value >= LOW_HPA) return [];
  const text = told(texts.lowPressure, { pressure: [pressure.value, 0], from: origin(pressure.from) });
  const isTropical = position === null || Math.abs(position.lat) < TROPICS_DEG;
  const change = trend?.threeHourChange ?? null;
  const isSteady = pressure.from === 'forecast' || (change !== null && Math.abs(change) <= STEADY_HPA);
  const severity = isSteady && !isTropical ? 'info' : 'caution';
  return [{ about: 'lowPressure', severity, text, value: pressure.value }];
}

function aboutBarometer({ trend }: CopilotConditions): Finding[] {
  if (!trend) return [];
  const { fall, ratePerHour } = trend;
  const rate = [ratePerHour, 1] as const;
  const say = (severity: Severity, text: Message, value: number) => [
    { about: 'barometer', severity, text, value },
  ];
  if (ratePerHour < -3) return say('warning', told(texts.storm, { rate }), ratePerHour);
  if (fall < -3) return say('warning', told(texts.pressureDrop, { difference: [fall, 1] }), fall);
  return ratePerHour < -1 ? say('caution', told(texts.pressureFalling, { rate }), ratePerHour) : [];
}

const SETTLED_DEG = 15;

/** The mean of directions in their order; null while they still turn, or are too few. */
function settledDirection(directions: readonly number[]): number | null {
  const half = directions.length / 2;
  const [before, after] = [directions.slice(0, half), directions.slice(half)].map(meanDirection);
  if (half < 3 || before == null || after == null || angleBetween(before, after) > SETTLED_DEG) return null;
  return meanDirection(directions);
}

const SHIFT_OVER_MS = 30 * 60_000;
/** In less wind a vane swings as it likes. */
const VANE_KN = 6;

/** Of the true wind, between two means of ten minutes. */
function aboutShift({ now, history }: Observations): Finding[] {
  const [after, before] = [now, now - SHIFT_OVER_MS].map((end) => {
    const samples = tenMinutesTo(history, end).filter(({ isApparent }) => !isApparent);
    const winds = valuesOf(samples, 'windSpeed');
    const directions = valuesOf(samples, 'windDir');
    return (meanOf(winds) ?? 0) >= VANE_KN ? settledDirection(directions) : null;
  });
  if (after == null || before == null) return [];
  const shift = normalizeAngle180(after - before);
  if (Math.abs(shift) <= 30) return [];
  const text = told(texts.shift, {
    shift: [Math.abs(shift), 0],
    minutes: [SHIFT_OVER_MS / 60_000, 0],
    turn: { text: shift > 0 ? texts.veering : texts.backing },
  });
  const severity = Math.abs(shift) > 60 ? 'warning' : 'caution';
  return [{ about: 'wind_vane', severity, text, value: shift }];
}

/** While she tacks or pitches the two differ for moments, and always when she makes no way. */
function aboutHeading({ now, history }: Observations): Finding[] {
  const recent = tenMinutesTo(history, now);
  const offsets = recent.flatMap(({ heading, cog, sog, stw }) =>
    heading === null || cog === null || sog === null || Math.min(sog, stw ?? sog) < UNDER_WAY_KN
      ? []
      : normalizeAngle180(cog - heading),
  );
  const offset = offsets.length < recent.length / 2 ? null : settledDirection(offsets);
  const divergence = Math.abs(normalizeAngle180(offset ?? 0));
  if (divergence <= 20) return [];
  const text = told(texts.divergence, { divergence: [divergence, 0] });
  return [
    { about: 'compass_gps', severity: divergence > 40 ? 'warning' : 'caution', text, value: divergence },
  ];
}

const SHOALING_OVER_MS = 3 * 60_000;

/** Three soundings in a row: a fish or a lost echo doesn't last as long. */
function soundingsTo(history: readonly InstrumentHistorySample[], end: number): number[] {
  const depths = history
    .filter(({ timestamp }) => timestamp <= end && end - timestamp < SHOALING_OVER_MS)
    .flatMap(({ depth }) => depth ?? []);
  return depths.length < 3 ? [] : depths.slice(-3);
}

function aboutDepth({ now, history }: Observations): Finding[] {
  const depths = soundingsTo(history, now);
  const before = soundingsTo(history, now - SHOALING_OVER_MS);
  if ((history.at(-1)?.depth ?? null) === null || depths.length === 0 || before.length === 0) return [];
  const depth = Math.max(...depths);
  const lost = Math.min(...before) - depth;
  if (lost <= 5 || depth >= SHALLOW_M) return [];
  const text = told(texts.shoaling, { depth: [depth, 1], lost: [lost, 1] });
  return [{ about: 'depth_sounder', severity: depth < 10 ? 'warning' : 'caution', text, value: depth }];
}

/** Volts of a full battery at rest, and of an empty one, for each 12 V. What lies above is the charger's. */
const RESTING_V = 12.9;
const EMPTY_V = 12;
/** A sensor that tells less has no such battery behind it. */
const LEAST_V = 8;
const BATTERY_OVER_MS = 30 * 60_000;

/** Between means of ten minutes: a windlass draws the voltage down for a moment. */
function aboutBatteries({ now, history }: Observations): Finding[] {
  const first = history[0];
  const spanMs = first ? now - first.timestamp : 0;
  if (!first || spanMs < WINDOW_MS) return [];
  const voltsIn = (samples: readonly InstrumentHistorySample[], of: string) =>
    meanOf(samples.flatMap(({ batteries }) => batteries.find(({ id }) => id === of)?.voltage ?? []));
  return (history.at(-1)?.batteries ?? []).flatMap(({ id, name }): Finding[] => {
    const voltage = voltsIn(tenMinutesTo(history, now), id);
    const before = voltsIn(tenMinutesTo(history, first.timestamp + WINDOW_MS), id) ?? voltage;
    if (voltage === null || before === null || voltage < LEAST_V) return [];
    const inSeries = Math.max(1, Math.round(before / 13));
    const drop = Math.min(before, RESTING_V * inSeries) - voltage;
    const isDraining = spanMs >= BATTERY_OVER_MS && drop > 0.5 * inSeries;
    const isEmpty = voltage < EMPTY_V * inSeries;
    if (!isDraining && !isEmpty) return [];
    const text = isDraining
      ? told(texts.battery, { name, voltage: [voltage, 1], drop: [drop, 1] })
      : told(texts.batteryEmpty, { name, voltage: [voltage, 1] });
    return [{ about: `battery ${id}`, severity: isEmpty ? 'warning' : 'caution', text, value: voltage }];
  });
}

const STALE_MS = 2 * 60_000;
const LONG_STALE_MS = 5 * 60_000;

const listed = (items: readonly Message[]): Message | null =>
  items.reduce<Message | null>((one, other) => (one ? told(texts.and, { one, other }) : other), null);

/** By then it is switched off, or broken for the rest of the passage: no reason for weeks of amber. */
const GIVEN_UP_MS = 12 * HOUR_MS;

const NAMES: Readonly<Record<Sensor, Text>> = {
  wind: texts.trueWind,
  pressure: texts.pressure,
  position: texts.position,
  heading: texts.heading,
  depth: texts.depth,
  batteries: texts.batteries,
};

/** Each sensor that falls silent is news of its own. */
function aboutSilence({ now, heardAt, heard, position }: Observations): Finding[] {
  const staleMs = heardAt === null ? 0 : now - heardAt;
  const wasQuick = (heard.wind ?? heard.position ?? heard.depth ?? heard.heading) !== undefined;
  if (staleMs > STALE_MS && wasQuick) {
    const minutes = Math.round(staleMs / 60_000);
    const severity = staleMs > LONG_STALE_MS ? 'warning' : 'caution';
    const text = told(texts.stale, { minutes: [minutes, 0] });
    return [{ about: 'signalk_server', severity, text, value: minutes }];
  }
  return silentSensors(heard, now).flatMap(({ sensor, heardAt }): Finding[] => {
    if (sensor === 'position' && position) return []; // by another receiver
    const text = told(texts.lost, { what: { text: NAMES[sensor] } });
    const severity = now - heardAt > GIVEN_UP_MS ? 'info' : 'caution';
    return [{ about: `${LOST}${sensor}`, severity, text }];
  });
}

/** A wind or pressure of another origin is named with it. */
function missing(name: Text, known: Known | null, unit: string): Message[] {
  if (known && !known.from) return [];
  if (!known?.from) return [{ text: name }];
  const value = inBothLanguages((language) => `${formatNumber(known.value, 0, language)} ${unit}`);
  return [told(texts.by, { what: { text: name }, from: { text: logbook[known.from] }, value })];
}

/** What the instruments show to be wrong. */
export const detectAnomalies = (observed: Observations, conditions: CopilotConditions): Finding[] => [
  ...aboutBarometer(conditions),
  ...aboutShift(observed),
  ...aboutHeading(observed),
  ...aboutDepth(observed),
  ...aboutBatteries(observed),
  ...aboutSilence(observed),
];

/** What can be said without a language model. */
export function ruleBasedAdvice(observed: Observations, conditions: CopilotConditions): Judgement {
  const findings = [
    ...aboutTrim(conditions),
    ...aboutLowPressure(conditions),
    ...aboutWind(conditions),
    ...detectAnomalies(observed, conditions),
  ].sort((a, b) => RANK[b.severity] - RANK[a.severity]);
  const what = listed([
    ...missing(texts.trueWind, conditions.windSpeed, 'kts'),
    ...missing(texts.pressure, conditions.pressure, 'hPa'),
    ...(conditions.position ? [] : [{ text: texts.position }]),
  ]);
  const isGood = what === null && findings.length === 0;
  return {
    findings,
    unknown: what && told(texts.unknown, { what }),
    nominal: isGood ? { text: isAtRest(conditions) ? texts.nominalAtRest : texts.nominal } : null,
  };
}
