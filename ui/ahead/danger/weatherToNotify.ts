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
}

/** Maximum shift of the same storm between two forecasts, in time and distance. */
const SAME_STORM_MS = 12 * HOUR_MS;
const SAME_STORM_NM = 150;
/** Earlier than this a danger isn't notified again when it grows: forecasts still change then. */
const LONG_NOTICE_MS = 48 * HOUR_MS;
/** A danger announced so early is repeated when a quarter of that time is left. */
const REMINDER_PART = 1 / 4;
/** Growth of `strain` after which a danger is notified again. The force of the wind grows with its square: it has doubled. */
const MUCH_STRONGER = Math.SQRT2;
/**
 * Time in which the way of a boat that hasn't left isn't notified again, unless the gale is so near: the way leads farther into it with
 * each hour that she waits. New forecasts come every six hours.
 */
const WAITING_MS = 5 * HOUR_MS;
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

const isWeather = ({ subject }: NotifiableWeather) => subject !== 'advisories' && subject !== 'unknown';

const haveSameSubject = (a: NotifiableWeather, b: NotifiableWeather) =>
  (a.subject ?? 'passage') === (b.subject ?? 'passage');

/** The weather at the berth, on the way and in the verdict is one storm. */
const isSameStorm = (a: NotifiableWeather, b: NotifiableWeather) =>
  (haveSameSubject(a, b) || (isWeather(a) && isWeather(b))) && isSameWeather(a, b);

/** Whether a storm comes after a gale that has begun. Before that the gale may still be put off. */
const isNext = ({ timeMs }: Hours, gale: Hours, nowMs: number) =>
  gale.untilMs !== undefined && gale.timeMs <= nowMs && timeMs > gale.untilMs + LULL_MS;

/**
 * Whether the sailor knows of a storm by what he was told. A gale on the way doesn't tell him that his berth is exposed. One at the
 * berth tells of the way, but not when he has left all the same, and a wind that only turns there doesn't.
 */
const tellsOf = (told: NotifiedDanger, storm: NotifiableWeather, nowMs: number, isUnderWay: boolean) =>
  isSameStorm(told, storm) &&
  !isNext(storm, told, nowMs) &&
  (haveSameSubject(told, storm) ||
    (storm.subject !== 'berth' && (told.subject !== 'berth' || (told.untilMs !== undefined && !isUnderWay))));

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

type Told = Pick<NotifiedDanger, 'timeMs' | 'strain' | 'severity' | 'toldAt'>;

/** All that the sailor was told of a storm. */
const together = (told: readonly NotifiedDanger[]): Told => ({
  timeMs: Math.min(...told.map(({ timeMs }) => timeMs)),
  strain: Math.max(...told.map(({ strain }) => strain)),
  severity: told.some(({ severity }) => severity === 'danger') ? 'danger' : 'warning',
  toldAt: Math.max(...told.map(({ toldAt }) => toldAt)),
});

/** Whether a danger is much worse than the sailor was told, comes much earlier, or was announced days ahead and is near now. */
function mustRepeat(storm: NotifiableWeather, told: Told, nowMs: number, isUnderWay: boolean): boolean {
  const { timeMs, strain, severity, subject } = storm;
  if (severity !== 'danger') return false;
  if (told.severity !== 'danger' || timeMs < told.timeMs - SAME_STORM_MS) return true;
  const noticeMs = timeMs - told.toldAt;
  const leftMs = timeMs - nowMs;
  if (told.timeMs > nowMs && noticeMs > LONG_NOTICE_MS && leftMs < noticeMs * REMINDER_PART) return true;
  const isWaiting =
    !isUnderWay && subject !== 'berth' && leftMs > WAITING_MS && nowMs - told.toldAt < WAITING_MS;
  return !isWaiting && leftMs <= LONG_NOTICE_MS && strain >= told.strain * MUCH_STRONGER;
}

/**
 * Selects the weather to notify the sailor of, the worst first. Also returns the dangers to remember as notified, to be
 * passed in the next time.
 */
export function weatherToNotify<Weather extends NotifiableWeather>(
  ahead: readonly Weather[],
  notified: readonly NotifiedDanger[],
  nowMs: number,
  isUnderWay: boolean,
): { news: Weather[]; notified: NotifiedDanger[] } {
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
  const known = storms.map((storm) => {
    const earlier = notified.filter(
      (told) => tellsOf(told, storm, nowMs, isUnderWay) || isDailyBreeze(storm, told, nowMs),
    );
    const told = together(earlier);
    return {
      storm,
      earlier,
      told,
      rings: earlier.length === 0 || mustRepeat(storm, told, nowMs, isUnderWay),
    };
  });
  // What rings for one part of a storm also tells how it has grown elsewhere, which then needs no ring of its own.
  const isNews = ({ storm, told, rings }: (typeof known)[number]) =>
    rings ||
    (storm.severity === 'danger' &&
      storm.strain > told.strain &&
      known.some((other) => other.rings && isSameStorm(other.storm, storm)));

  const current = known.flatMap((item): NotifiedDanger[] => {
    const { storm, earlier, told } = item;
    const { lat, lng, timeMs, untilMs, strain, severity, subject = 'passage', fromDeg } = storm;
    const place = { lat, lng, untilMs, subject, fromDeg };
    // A gale that blows keeps its first hour: another one can follow soon after its last.
    const hasBegun = untilMs !== undefined && told.timeMs <= nowMs;
    if (isNews(item)) {
      const startMs = hasBegun ? told.timeMs : timeMs;
      return [{ ...place, timeMs: startMs, strain: Math.max(strain, told.strain), severity, toldAt: nowMs }];
    }
    // A notified danger can be put off. It doesn't move to a warning near it, nor to what another subject tells of.
    const isItself = severity === told.severity && earlier.some((other) => haveSameSubject(other, storm));
    return isItself
      ? [{ ...place, ...told, timeMs: hasBegun ? told.timeMs : Math.max(timeMs, told.timeMs) }]
      : [];
  });
  // Remembers dangers that this forecast lacks: with a wind near the limit, the next forecast may have them again.
  const missingDangers = notified.filter(
    (danger) =>
      (danger.untilMs ?? danger.timeMs) >
        nowMs - (danger.fromDeg === undefined ? SAME_STORM_MS : SAME_BREEZE.ms) &&
      !current.some((storm) => haveSameSubject(storm, danger) && isSameWeather(storm, danger)),
  );
  const news = known.filter(isNews).map(({ storm }) => storm);
  return { news, notified: [...current, ...missingDangers].slice(0, MAX_REMEMBERED) };
}
