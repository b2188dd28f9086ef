import type { LatLng } from '../../../common/sphere';
import { inBothLanguages, textsIn } from '../../core/i18n/texts';
import { type AlertThresholds, limitsAt } from '../../weather/alertThresholds';
import { judgedParts } from '../../weather/assessmentTexts';
import { assessWeather, type WeatherPart } from '../../weather/assessWeather';
import type { WeatherHour } from '../../weather/at/weatherAt';
import { missingPartsOf } from '../danger/routeDanger';
import { reasonsText } from '../danger/watchTexts';
import type { PredictiveAlert } from './predictiveAlerts';
import { predictive } from './predictiveTexts';

/** A boat under way is elsewhere by the next day. */
const HOURS = 24;

/**
 * Alert for a boat that is sailing, but not on her planned passage: the weather beyond her limits that comes within a day to where she
 * is. If there is none, but some of it is unknown, the alert says that. Null if all is known and within the limits.
 */
export function alertWhereBoatIs(
  hours: readonly WeatherHour[],
  { lat, lng }: LatLng,
  limits: AlertThresholds,
  nowMs: number,
): PredictiveAlert | null {
  const coming = hours.slice(0, HOURS);
  const limitsHere = limitsAt(limits, lat);
  const worst = assessWeather(coming, limitsHere);
  if (worst) {
    const first = coming.find((hour) => assessWeather([hour], limitsHere)?.severity === worst.severity);
    const reasons = inBothLanguages((language) => reasonsText(worst, textsIn(language)));
    return {
      lat,
      lng,
      type: 'weather_here',
      timeMs: first?.timeMs ?? nowMs,
      severity: worst.severity,
      message: predictive.weatherHere,
      values: { reasons },
    };
  }
  const missing = new Set<WeatherPart>(coming.flatMap((hour) => missingPartsOf(hour, nowMs)));
  if (missing.size === 0) return null;
  const parts = inBothLanguages((language) =>
    [...missing].map((part) => textsIn(language)(judgedParts[part])).join(', '),
  );
  return {
    lat,
    lng,
    type: 'unknown_here',
    timeMs: nowMs,
    severity: 'warning',
    message: predictive.unknownHere,
    values: { parts },
    isQuiet: !missing.has('wind'), // the marine service has no waves in many bays
  };
}
