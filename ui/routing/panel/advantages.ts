import { formatDaysHoursMinutes } from '../../core/i18n/durations';
import { formatNumber } from '../../core/i18n/format';
import type { TextLookup } from '../../core/i18n/texts';
import type { RoutedRoute } from '../isochroneResult';
import { gained as texts } from '../texts';

/** Smaller differences aren't worth an hour of sailing, nor a word. */
const [LESS_WIND_KN, LESS_WAVE_M, LESS_MOTOR_H, MORE_SCORE] = [1, 0.2, 0.25, 2];

/**
 * What a passage that takes longer than the direct one has for it, as "less wind (22 kts instead of 31)". The sea
 * counts where both know all of it.
 */
export function advantagesOver(direct: RoutedRoute, route: RoutedRoute, t: TextLookup): string[] {
  const advantages: string[] = [];
  if (direct.maxWind - route.maxWind >= LESS_WIND_KN)
    advantages.push(t(texts.wind, { wind: route.maxWind.toFixed(0), other: direct.maxWind.toFixed(0) }));
  const isSeaKnown = !direct.seaUnknownHours && !route.seaUnknownHours;
  if (isSeaKnown && direct.maxWave - route.maxWave >= LESS_WAVE_M)
    advantages.push(
      t(texts.waves, { wave: formatNumber(route.maxWave, 1), other: formatNumber(direct.maxWave, 1) }),
    );
  const lessMotor = direct.motoringHours - route.motoringHours;
  if (lessMotor >= LESS_MOTOR_H) advantages.push(t(texts.motor, { time: formatDaysHoursMinutes(lessMotor) }));
  if (!isSeaKnown || direct.gustUnknownHours || route.gustUnknownHours) return advantages;
  for (const score of ['safetyScore', 'comfortScore'] as const)
    if (route[score] - direct[score] >= MORE_SCORE)
      advantages.push(t(texts[score], { score: route[score], other: direct[score] }));
  return advantages;
}
