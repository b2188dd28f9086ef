import { angleBetween } from '../../../common/angles';
import { haversineNm, type LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';

/** Weather ahead that the sailor may be notified of. */
export interface NotifiableWeather extends LatLng {
  timeMs: number;
  /** The last hour of a gale that begins at `timeMs`, if that is known. */
  untilMs?: number | undefined;
  severity: 'danger' | 'warning';
  /** Wind or waves as a share of the sailor's danger limit. See `shareOfDangerLimit`. */
  strain: number;
  /** What it is about, by default weather on the passage. */
  subject?: 'passage' | 'berth' | 'advisories' | 'verdict' | 'unknown';
  /** Where the wind comes from that exposes a berth. */
  fromDeg?: number | undefined;
}

/** Weather that the sailor was notified of, with the time of the last notification. */
export interface NotifiedDanger extends NotifiableWeather {
  toldAt: number;
  /** How often he was notified of this storm, whatever the subject. */
  rings: number;
}

/** Maximum shift of the same storm between two forecasts, in time and distance. */
const SAME_STORM_MS = 12 * HOUR_MS;
const SAME_STORM_NM = 150;
/** Rise of `strain` after which a danger is notified again: ten knots with a limit of thirty. */
const WORSE_STRAIN = 0.33;
/** Earlier than this only a danger is notified, and not again when it grows: forecasts still change then. */
const LONG_NOTICE_MS = 48 * HOUR_MS;
/** A danger announced so early is repeated when a quarter of that time is left. */
const REMINDER_PART = 1 / 4;
/** After so many notifications a storm isn't repeated any more. */
const MAX_RINGS = 3;
const MAX_REMEMBERED = 100;

/** After a shorter lull a gale is still the same one, and may have grown to a storm. */
export const LULL_MS = 6 * HOUR_MS;

type Hours = Pick<NotifiableWeather, 'timeMs' | 'untilMs'>;

const isDuring = ({ timeMs }: Hours, gale: Hours) =>
  timeMs >= gale.timeMs && timeMs <= (gale.untilMs ?? Number.NEGATIVE_INFINITY) + LULL_MS;

/** Whether two pieces of weather are close enough in time and place to be the same storm. */
export const isSameWeather = (a: LatLng & Hours, b: LatLng & Hours) =>
  (Math.abs(a.timeMs - b.timeMs) <= SAME_STORM_MS || isDuring(a, b) || isDuring(b, a)) &&
  haversineNm(a.lat, a.lng, b.lat, b.lng) <= SAME_STORM_NM;

/** Whether weather that was notified has become so much worse that it must be notified again. */
export const hasBecomeWorse = (
  { strain, severity }: Pick<NotifiableWeather, 'strain' | 'severity'>,
  before: Pick<NotifiableWeather, 'strain' | 'severity'>,
) => strain >= before.strain + WORSE_STRAIN || (severity === 'danger' && before.severity !== 'danger');

const isWeather = ({ subject }: NotifiableWeather) => subject !== 'advisories' && subject !== 'unknown';

const haveSameSubject = (a: NotifiableWeather, b: NotifiableWeather) =>
  (a.subject ?? 'passage') === (b.subject ?? 'passage');

/** The weather at the berth, on the way and in the verdict is one storm. */
const isSameStorm = (a: NotifiableWeather, b: NotifiableWeather) =>
  (haveSameSubject(a, b) || (isWeather(a) && isWeather(b))) && isSameWeather(a, b);

/**
 * Whether the sailor knows of a storm by what he was told. A gale on the way doesn't tell him that his berth is exposed, nor does a
 * wind that turns at the berth tell of a gale on the way.
 */
const tellsOf = (told: NotifiedDanger, storm: NotifiableWeather) =>
  isSameStorm(told, storm) &&
  (haveSameSubject(told, storm) ||
    (storm.subject !== 'berth' && (told.subject !== 'berth' || told.untilMs !== undefined)));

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
    (weather, i) =>
      !worstFirst
        .slice(0, i)
        .some((worse) => haveSameSubject(worse, weather) && isSameWeather(worse, weather)),
  );
  const current = storms.flatMap((storm): NotifiedDanger[] => {
    const { lat, lng, timeMs, untilMs, strain, severity, subject = 'passage', fromDeg } = storm;
    const ofStorm = notified.filter((told) => isSameStorm(told, storm));
    const earlier = notified.filter((told) => tellsOf(told, storm) || isDailyBreeze(storm, told, nowMs));
    const lastNotified = {
      strain: Math.max(...earlier.map((told) => told.strain)),
      severity: earlier.some((told) => told.severity === 'danger') ? 'danger' : 'warning',
      toldAt: Math.max(...earlier.map((told) => told.toldAt)),
    } as const;
    const rings = Math.max(0, ...ofStorm.map((told) => told.rings));
    const startMs = Math.min(timeMs, ...ofStorm.map((told) => told.timeMs));
    const isFarOff = timeMs - nowMs > LONG_NOTICE_MS;
    const noticeMs = timeMs - lastNotified.toldAt;
    const isReminderDue =
      startMs > nowMs && noticeMs > LONG_NOTICE_MS && timeMs - nowMs < noticeMs * REMINDER_PART;
    const isNews =
      earlier.length === 0 ||
      (severity === 'danger' &&
        (lastNotified.severity !== 'danger' ||
          (rings < MAX_RINGS && (isReminderDue || (!isFarOff && hasBecomeWorse(storm, lastNotified))))));
    if (isNews && isFarOff && severity === 'warning' && isWeather(storm)) return [];
    // A gale that blows keeps its first hour: another one can follow soon after its last.
    const place = {
      lat,
      lng,
      timeMs: untilMs && timeMs <= nowMs ? startMs : timeMs,
      untilMs,
      subject,
      fromDeg,
    };
    if (isNews) {
      news.push(storm);
      return [{ ...place, strain, severity, toldAt: nowMs, rings: rings + 1 }];
    }
    // The notified danger moves with the forecast, but not to a warning near it, nor to what another subject tells of.
    const isItself =
      severity === lastNotified.severity && earlier.some((told) => haveSameSubject(told, storm));
    return isItself ? [{ ...place, ...lastNotified, rings }] : [];
  });
  // Remembers dangers that this forecast lacks: with a wind near the limit, the next forecast may have them again.
  const missingDangers = notified.filter(
    (danger) =>
      (danger.untilMs ?? danger.timeMs) >
        nowMs - (danger.fromDeg === undefined ? SAME_STORM_MS : SAME_BREEZE.ms) &&
      !current.some((storm) => haveSameSubject(storm, danger) && isSameWeather(storm, danger)),
  );
  return { news, notified: [...current, ...missingDangers].slice(0, MAX_REMEMBERED) };
}
