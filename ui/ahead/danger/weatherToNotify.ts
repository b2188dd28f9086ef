import { angleBetween } from '../../../common/angles';
import { haversineNm, type LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';

/** Weather ahead that the sailor may be notified of. */
export interface NotifiableWeather extends LatLng {
  timeMs: number;
  severity: 'danger' | 'warning';
  /** Wind or waves as a share of the sailor's danger limit. See `shareOfDangerLimit`. */
  strain: number;
  /** What it is about, by default weather on the passage. News about different subjects never count as the same. */
  subject?: 'passage' | 'berth' | 'advisories' | 'verdict' | 'unknown';
  /** Where the wind comes from that exposes a berth. */
  fromDeg?: number;
}

/** Weather that the sailor was notified of, with the time of the notification. */
export interface NotifiedDanger extends NotifiableWeather {
  toldAt: number;
}

/** Maximum shift of the same storm between two forecasts, in time and distance. */
const SAME_STORM_MS = 12 * HOUR_MS;
const SAME_STORM_NM = 150;
/** Rise of `strain` after which a danger is notified again: ten knots with a limit of thirty. */
const WORSE_STRAIN = 0.33;
/** A danger announced more than two days ahead is repeated when a quarter of that time is left. */
const REMINDER_PART = 1 / 4;
const LONG_NOTICE_MS = 48 * HOUR_MS;
const MAX_REMEMBERED = 100;

/** Whether two pieces of weather are close enough in time and place to be the same storm. */
export const isSameWeather = (a: LatLng & { timeMs: number }, b: LatLng & { timeMs: number }) =>
  Math.abs(a.timeMs - b.timeMs) <= SAME_STORM_MS && haversineNm(a.lat, a.lng, b.lat, b.lng) <= SAME_STORM_NM;

/** Whether weather that was notified has become so much worse that it must be notified again. */
export const hasBecomeWorse = (
  { strain, severity }: Pick<NotifiableWeather, 'strain' | 'severity'>,
  before: Pick<NotifiableWeather, 'strain' | 'severity'>,
) => strain >= before.strain + WORSE_STRAIN || (severity === 'danger' && before.severity !== 'danger');

const isSameDanger = (a: NotifiableWeather, b: NotifiableWeather) =>
  (a.subject ?? 'passage') === (b.subject ?? 'passage') && isSameWeather(a, b);

/** The most by which the winds of two days at a berth differ if they are the same breeze. The strain is that of three knots. */
const SAME_BREEZE = { ms: 36 * HOUR_MS, nm: 0.25, deg: 45, strain: 0.1 };

/**
 * Whether a wind is the breeze that the boat has lain through the day before. A sea breeze turns every day and night, and an alarm that
 * rings each time is switched off. A danger never counts as a breeze.
 */
const isDailyBreeze = (wind: NotifiableWeather, before: NotifiedDanger, nowMs: number): boolean =>
  wind.severity === 'warning' &&
  wind.fromDeg !== undefined &&
  before.fromDeg !== undefined &&
  before.timeMs <= nowMs &&
  wind.timeMs - before.timeMs <= SAME_BREEZE.ms &&
  wind.strain <= before.strain + SAME_BREEZE.strain &&
  angleBetween(wind.fromDeg, before.fromDeg) <= SAME_BREEZE.deg &&
  haversineNm(wind.lat, wind.lng, before.lat, before.lng) <= SAME_BREEZE.nm;

/**
 * Selects the weather to notify the sailor of, the worst first. Also returns the dangers to remember as notified, to be
 * passed in the next time.
 */
export function weatherToNotify<Weather extends NotifiableWeather>(
  ahead: readonly Weather[],
  notified: readonly NotifiedDanger[],
  nowMs: number,
): { news: Weather[]; notified: NotifiedDanger[] } {
  const news: Weather[] = [];
  const worstFirst = [...ahead].sort(
    (a, b) => a.severity.localeCompare(b.severity) || b.strain - a.strain || a.timeMs - b.timeMs,
  );
  // There is an alert for each leg and day. Of those for the same storm, only the worst counts.
  const storms = worstFirst.filter(
    (weather, i) => !worstFirst.slice(0, i).some((worse) => isSameDanger(worse, weather)),
  );
  const current = storms.map((storm): NotifiedDanger => {
    const { lat, lng, timeMs, strain, severity, subject = 'passage', fromDeg } = storm;
    const place = { lat, lng, timeMs, subject, fromDeg };
    const earlier = notified.filter(
      (danger) => isSameDanger(danger, storm) || isDailyBreeze(storm, danger, nowMs),
    );
    const lastNotified = {
      strain: Math.max(...earlier.map((danger) => danger.strain)),
      severity: earlier.some((danger) => danger.severity === 'danger') ? 'danger' : 'warning',
      toldAt: Math.max(...earlier.map((danger) => danger.toldAt)),
    } as const;
    const noticeMs = timeMs - lastNotified.toldAt;
    const isReminderDue =
      severity === 'danger' && noticeMs > LONG_NOTICE_MS && timeMs - nowMs < noticeMs * REMINDER_PART;
    if (earlier.length > 0 && !hasBecomeWorse(storm, lastNotified) && !isReminderDue)
      return { ...place, ...lastNotified };
    news.push(storm);
    return { ...place, strain, severity, toldAt: nowMs };
  });
  // Remembers dangers that this forecast lacks: with a wind near the limit, the next forecast may have them again.
  const missingDangers = notified.filter(
    (danger) =>
      danger.timeMs > nowMs - (danger.fromDeg === undefined ? SAME_STORM_MS : SAME_BREEZE.ms) &&
      !current.some((storm) => storm.timeMs === danger.timeMs && isSameDanger(storm, danger)),
  );
  return { news, notified: [...current, ...missingDangers].slice(0, MAX_REMEMBERED) };
}
