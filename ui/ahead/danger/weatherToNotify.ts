import { haversineNm, type LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';

/** Weather ahead that the sailor may be notified of. */
export interface NotifiableWeather extends LatLng {
  timeMs: number;
  severity: 'danger' | 'warning';
  /** Strength of the weather against the sailor's danger limits. See `strainOf`. */
  strain: number;
  /** Threatens the boat where she lies. It never counts as the same danger as weather on her way. */
  isAtAnchor?: boolean;
}

/** Weather that the sailor was notified of. */
export interface NotifiedDanger extends NotifiableWeather {
  toldAt: number;
}

/** From one forecast to the next the same storm shifts in time and place by up to this much. */
const SAME_STORM_MS = 12 * HOUR_MS;
const SAME_STORM_NM = 150;
/** A rise in strain that is news: ten knots, with a limit of thirty. */
const WORSE_STRAIN = 0.33;
/** A danger announced more than two days ahead is repeated when a quarter of that time is left. */
const REMINDER_PART = 1 / 4;
const LONG_NOTICE_MS = 48 * HOUR_MS;
const MAX_REMEMBERED = 100;

/** Whether two pieces of weather are close enough in time and place to be the same storm. */
export const isSameWeather = (a: LatLng & { timeMs: number }, b: LatLng & { timeMs: number }) =>
  Math.abs(a.timeMs - b.timeMs) <= SAME_STORM_MS && haversineNm(a.lat, a.lng, b.lat, b.lng) <= SAME_STORM_NM;

/** Whether weather that the sailor knows of has become so much worse that it is news again. */
export const hasBecomeWorse = (
  { strain, severity }: Pick<NotifiableWeather, 'strain' | 'severity'>,
  before: Pick<NotifiableWeather, 'strain' | 'severity'>,
) => strain >= before.strain + WORSE_STRAIN || (severity === 'danger' && before.severity !== 'danger');

const isSameDanger = (a: NotifiableWeather, b: NotifiableWeather) =>
  !a.isAtAnchor === !b.isAtAnchor && isSameWeather(a, b);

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
  // A storm that lasts over midnight, or over a waypoint, is several alerts and one danger.
  const storms = worstFirst.filter(
    (weather, i) => !worstFirst.slice(0, i).some((worse) => isSameDanger(worse, weather)),
  );
  const current = storms.map((storm): NotifiedDanger => {
    const { lat, lng, timeMs, strain, severity, isAtAnchor = false } = storm;
    const place = { lat, lng, timeMs, isAtAnchor };
    const earlier = notified.filter((danger) => isSameDanger(danger, storm));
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
  // A danger that has left the forecast may come back with the next one: wind that varies about a limit is no news.
  const gone = notified.filter(
    (danger) =>
      danger.timeMs > nowMs - SAME_STORM_MS && !current.some(({ timeMs }) => timeMs === danger.timeMs),
  );
  return { news, notified: [...current, ...gone].slice(0, MAX_REMEMBERED) };
}
