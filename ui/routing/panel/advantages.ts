import { formatDaysHoursMinutes } from '../../core/i18n/durations';
import { formatNumber } from '../../core/i18n/format';
import type { TextLookup } from '../../core/i18n/texts';
import type { RoutedRoute } from '../isochroneResult';
import { gained as texts } from '../texts';
import { displayedScore } from './scoreText';

/** Smaller differences aren't listed. */
const MIN_WIND_KN = 1;
const MIN_WAVE_M = 0.2;
const MIN_MOTOR_HOURS = 0.25;
const MIN_SCORE = 2;

/**
 * Lists the advantages of a slower route over the direct one, such as "less wind (22 kts instead of 31)". Waves and
 * scores are compared only if the weather that they depend on is known on both routes.
 */
export function advantagesOver(direct: RoutedRoute, route: RoutedRoute, t: TextLookup): string[] {
  const advantages: string[] = [];
  if (direct.maxWind - route.maxWind >= MIN_WIND_KN)
    advantages.push(t(texts.wind, { wind: route.maxWind.toFixed(0), other: direct.maxWind.toFixed(0) }));
  const isSeaKnown = !direct.seaUnknownHours && !route.seaUnknownHours;
  if (isSeaKnown && direct.maxWave - route.maxWave >= MIN_WAVE_M)
    advantages.push(
      t(texts.waves, { wave: formatNumber(route.maxWave, 1), other: formatNumber(direct.maxWave, 1) }),
    );
  const lessMotor = direct.motoringHours - route.motoringHours;
  if (lessMotor >= MIN_MOTOR_HOURS)
    advantages.push(t(texts.motor, { time: formatDaysHoursMinutes(lessMotor) }));
  if (!isSeaKnown || direct.gustUnknownHours || route.gustUnknownHours) return advantages;
  for (const name of ['safetyScore', 'comfortScore'] as const) {
    const [score, other] = [displayedScore(route, name), displayedScore(direct, name)];
    if (score - other >= MIN_SCORE) advantages.push(t(texts[name], { score, other }));
  }
  return advantages;
}
