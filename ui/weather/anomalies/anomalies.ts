import { angleBetween } from '../../../common/angles';
import type { LatLng } from '../../../common/sphere';
import { DAY_MS, HOUR_MS, utcDate, utcText } from '../../../common/utcTime';
import type { Text } from '../../core/i18n/texts';
import type { AlertThresholds } from '../alertThresholds';
import {
  assessWeather,
  type BeyondLimits,
  PARTS_TO_JUDGE,
  unknownParts,
  type WeatherPart,
} from '../assessWeather';
import { canClear, type WeatherHour, type WeatherOnHand, weatherHours } from '../at/weatherAt';
import { anomalyTexts as texts } from './anomalyTexts';

export type AnomalyType =
  | 'depression_forming'
  | 'rapid_pressure_drop'
  | 'rapid_pressure_rise'
  | 'frontal_passage'
  | 'sustained_low_pressure'
  | 'squall_risk'
  | 'wind_escalation';

export type AnomalySeverity = 'danger' | 'warning' | 'info';

/** Something that pressure or wind announces. */
export interface WeatherAnomaly {
  /** The rule, and the hour or day for which it fires. */
  id: string;
  type: AnomalyType;
  severity: AnomalySeverity;
  title: Text;
  description: Text;
  /** UTC: "2026-12-20T06:00", or "2026-12-20" for a day as a whole. */
  time: string;
  /** Hectopascals over three hours, degrees and knots: what the rule looked at. */
  data: { pressureChange?: number; pressure?: number; windShift?: number; windSpeed?: number };
}

const ANOMALY_TEXTS: Record<AnomalyType, [title: Text, description: Text]> = {
  depression_forming: [texts.depressionForming, texts.depressionFormingDesc],
  rapid_pressure_drop: [texts.rapidPressureDrop, texts.rapidPressureDropDesc],
  rapid_pressure_rise: [texts.rapidPressureRise, texts.rapidPressureRiseDesc],
  frontal_passage: [texts.frontalPassage, texts.frontalPassageDesc],
  sustained_low_pressure: [texts.sustainedLowPressure, texts.sustainedLowPressureDesc],
  squall_risk: [texts.squallRisk, texts.squallRiskDesc],
  wind_escalation: [texts.windEscalation, texts.windEscalationDesc],
};

/** Hectopascals over three hours, hectopascals, knots over six hours, degrees over three. */
const PRESSURE_DROP_WARN_HPA = -3;
const PRESSURE_DROP_DANGER_HPA = -6;
const PRESSURE_RISE_HPA = 4;
const LOW_PRESSURE_HPA = 1000;
const STORM_PRESSURE_HPA = 990;
const WIND_ESCALATION_KN = 15;
const WIND_ESCALATION_DANGER_KN = 25;
const FRONT_WIND_SHIFT_DEG = 45;
const FRONT_PRESSURE_DROP_HPA = -1;
const SQUALL_PRESSURE_DROP_HPA = -2;
const SQUALL_GUST_KN = 25;
const SQUALL_GUST_FACTOR = 1.5;

function found(
  rule: string,
  time: string,
  type: AnomalyType,
  severity: AnomalySeverity,
  data: WeatherAnomaly['data'],
): WeatherAnomaly {
  const [title, description] = ANOMALY_TEXTS[type];
  return { id: `${rule}-${time}`, type, severity, title, description, time, data };
}

/** How a value changed since some hours before; null where the same source doesn't know both. */
type Change = (
  hour: WeatherHour,
  hoursBefore: number,
  difference: (now: WeatherHour, before: WeatherHour) => number | null,
) => number | null;

function changesIn(hours: readonly WeatherHour[]): Change {
  const byTime = new Map(hours.map((hour) => [hour.timeMs, hour]));
  return (hour, hoursBefore, difference) => {
    const before = byTime.get(hour.timeMs - hoursBefore * HOUR_MS);
    return before ? difference(hour, before) : null;
  };
}

/** Two sources differ without any change of the weather. */
const pressureChange = ({ pressure: now }: WeatherHour, { pressure: before }: WeatherHour) =>
  now && now.source === before?.source ? now.value - before.value : null;
const windRise = ({ wind: now }: WeatherHour, { wind: before }: WeatherHour) =>
  now && now.source === before?.source ? now.value.speed - before.value.speed : null;
const windShift = ({ wind: now }: WeatherHour, { wind: before }: WeatherHour) =>
  now && now.source === before?.source ? angleBetween(before.value.direction, now.value.direction) : null;

/** What each hour from `fromMs` on announces. The hours before it only serve to compare with. */
export function detectHourlyAnomalies(hours: readonly WeatherHour[], fromMs: number): WeatherAnomaly[] {
  const change = changesIn(hours);
  return hours
    .filter(({ timeMs }) => timeMs >= fromMs)
    .flatMap((hour) => {
      const { wind, pressure } = hour;
      const time = utcText(hour.timeMs);
      const list: WeatherAnomaly[] = [];
      const change3h = change(hour, 3, pressureChange);
      const data = { pressureChange: change3h ?? undefined };
      if (change3h !== null) {
        if (change3h <= PRESSURE_DROP_DANGER_HPA) {
          list.push(found('depression', time, 'depression_forming', 'danger', data));
        } else if (change3h <= PRESSURE_DROP_WARN_HPA) {
          list.push(found('pressure-drop', time, 'rapid_pressure_drop', 'warning', data));
        }
        if (change3h >= PRESSURE_RISE_HPA) {
          list.push(found('pressure-rise', time, 'rapid_pressure_rise', 'info', data));
        }
        const shift = change(hour, 3, windShift);
        if (shift !== null && shift >= FRONT_WIND_SHIFT_DEG && change3h < FRONT_PRESSURE_DROP_HPA) {
          const front = { ...data, windShift: shift, windSpeed: wind?.value.speed };
          list.push(found('front', time, 'frontal_passage', 'warning', front));
        }
      }
      if (pressure && pressure.value < LOW_PRESSURE_HPA) {
        const severity = pressure.value < STORM_PRESSURE_HPA ? 'danger' : 'warning';
        const low = { pressure: pressure.value };
        list.push(found('low-pressure', time, 'sustained_low_pressure', severity, low));
      }
      const { speed = 0, gust = null } = wind?.value ?? {};
      const isGusty = gust !== null && gust > SQUALL_GUST_FACTOR * speed && gust > SQUALL_GUST_KN;
      if (isGusty && change3h !== null && change3h <= SQUALL_PRESSURE_DROP_HPA) {
        list.push(found('squall', time, 'squall_risk', 'warning', { ...data, windSpeed: gust }));
      }
      const rise = change(hour, 6, windRise);
      if (rise !== null && rise >= WIND_ESCALATION_KN) {
        const severity = rise >= WIND_ESCALATION_DANGER_KN ? 'danger' : 'warning';
        list.push(found('wind-escalation', time, 'wind_escalation', severity, { windSpeed: speed }));
      }
      return list;
    });
}

/** The largest fall within each day. */
export function detectDailyAnomalies(hours: readonly WeatherHour[], fromMs: number): WeatherAnomaly[] {
  const change = changesIn(hours);
  const falls = new Map<string, number>();
  for (const hour of hours) {
    const day = utcDate(hour.timeMs);
    const change3h = change(hour, 3, (now, before) =>
      utcDate(before.timeMs) === day ? pressureChange(now, before) : null,
    );
    if (hour.timeMs < fromMs || change3h === null) continue;
    falls.set(day, Math.min(falls.get(day) ?? 0, change3h));
  }
  return [...falls].flatMap(([day, fall]) => {
    const data = { pressureChange: fall };
    if (fall <= PRESSURE_DROP_DANGER_HPA) {
      return [found('daily-depression', day, 'depression_forming', 'danger', data)];
    }
    return fall <= PRESSURE_DROP_WARN_HPA
      ? [found('daily-pressure', day, 'rapid_pressure_drop', 'warning', data)]
      : [];
  });
}

const DAYS = 7;
/** The rules look back so far. */
const HOURS_BEFORE = 6;

export interface AnnouncedWeather {
  anomalies: WeatherAnomaly[];
  /** Every hour from now on, whatever is known of it. */
  coming: WeatherHour[];
  /** The hours from now on of which both pressure and wind are known, without a gap. */
  known: WeatherHour[];
  /** They reach to the end of the seventh day. */
  isWhole: boolean;
}

/** What this hour and the coming days hold for a place. */
export function anomaliesAt(onHand: WeatherOnHand, at: LatLng, nowMs: number): AnnouncedWeather {
  const now = Math.floor(nowMs / HOUR_MS) * HOUR_MS;
  const end = Math.floor(now / DAY_MS) * DAY_MS + DAYS * DAY_MS;
  const from = now - HOURS_BEFORE * HOUR_MS;
  const hours = weatherHours(onHand, at, from, (end - from) / HOUR_MS);
  const coming = hours.filter(({ timeMs }) => timeMs >= now);
  const gap = coming.findIndex(
    ({ pressure, wind, timeMs }, i) => !pressure || !wind || timeMs !== now + i * HOUR_MS,
  );
  const known = gap < 0 ? coming : coming.slice(0, gap);
  return {
    anomalies: detectWeatherAnomalies(hours, now),
    coming,
    known,
    isWhole: known.length === (end - now) / HOUR_MS,
  };
}

/** What the coming hours hold against the sailor's limits: a slow rise to a gale is no anomaly. */
export interface Outlook {
  /** The hour of the strongest wind. */
  strongest: WeatherHour | null;
  beyondLimits: Pick<BeyondLimits, 'severity' | 'reasons'> | null;
  /** What isn't known for every hour. */
  lacks: WeatherPart[];
  /** Some of it is too old to show that nothing is wrong. */
  isOld: boolean;
}

export function outlookOf(coming: readonly WeatherHour[], limits: AlertThresholds, nowMs: number): Outlook {
  const windy = coming.filter(({ wind }) => wind !== null);
  const speedOf = ({ wind }: WeatherHour) => wind?.value.speed ?? 0;
  return {
    strongest: windy.sort((a, b) => speedOf(b) - speedOf(a))[0] ?? null,
    beyondLimits: assessWeather(coming, limits),
    lacks: unknownParts(coming),
    isOld: coming.some((hour) => PARTS_TO_JUDGE.some((part) => hour[part] && !canClear(hour[part], nowMs))),
  };
}

const SEVERITIES: readonly AnomalySeverity[] = ['danger', 'warning', 'info'];

/** The worst first; of each kind and date only the worst hour. */
export function detectWeatherAnomalies(hours: readonly WeatherHour[], fromMs: number): WeatherAnomaly[] {
  const all = [...detectHourlyAnomalies(hours, fromMs), ...detectDailyAnomalies(hours, fromMs)];
  all.sort((a, b) => SEVERITIES.indexOf(a.severity) - SEVERITIES.indexOf(b.severity));
  const kinds = new Map<string, WeatherAnomaly>();
  for (const anomaly of all) {
    const kind = `${anomaly.type}:${anomaly.id.replace(/T\d\d:\d\d$/, '')}`;
    if (!kinds.has(kind)) kinds.set(kind, anomaly);
  }
  return [...kinds.values()];
}

export function aggregateAnomalySeverity(anomalies: readonly WeatherAnomaly[]): AnomalySeverity | null {
  return SEVERITIES.find((severity) => anomalies.some((anomaly) => anomaly.severity === severity)) ?? null;
}

const GLYPHS: Record<AnomalyType, string> = {
  depression_forming: 'L',
  frontal_passage: 'F',
  rapid_pressure_drop: '↓',
  rapid_pressure_rise: '↑',
  wind_escalation: 'W',
  sustained_low_pressure: 'LP',
  squall_risk: 'SQ',
};

export const anomalyGlyph = (type: AnomalyType) => GLYPHS[type];

/** "-3.4 hPa", "+4 hPa" */
export function formatPressureChange(hPa: number): string {
  const rounded = Math.round(hPa * 10) / 10;
  return `${rounded > 0 ? '+' : ''}${rounded} hPa`;
}
