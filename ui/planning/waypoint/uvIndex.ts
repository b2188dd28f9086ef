import * as v from 'valibot';
import { HOUR_MS } from '../../../common/utcTime';
import { defineTexts } from '../../core/i18n/texts';
import { askWithKey } from '../../core/net/askWithKey';
import { keptByPosition } from '../../core/net/keptByPosition';

const OneCall = v.object({ current: v.object({ uvi: v.number() }) });

/** The UV index now; null without the sailor's key, and when the service has none. */
export const fetchUvIndex = keptByPosition(HOUR_MS, async (lat, lng) => {
  const answer = await askWithKey({
    id: 'openWeatherMap',
    label: 'OpenWeatherMap',
    setting: 'brivanta-owm-api-key',
    request: (key) =>
      `/data/3.0/onecall?lat=${lat}&lon=${lng}&appid=${key}&units=metric&exclude=minutely,hourly,daily,alerts`,
  });
  return v.is(OneCall, answer) ? answer.current.uvi : null;
});

export type UvCategory = 'low' | 'moderate' | 'high' | 'veryHigh' | 'extreme';

export function uvCategory(uvIndex: number): UvCategory {
  if (uvIndex < 3) return 'low';
  if (uvIndex < 6) return 'moderate';
  if (uvIndex < 8) return 'high';
  return uvIndex < 11 ? 'veryHigh' : 'extreme';
}

export const UV_CATEGORY_COLORS: Record<UvCategory, string> = {
  low: '#4ade80',
  moderate: '#fbbf24',
  high: '#f97316',
  veryHigh: '#ef4444',
  extreme: '#a855f7',
};

export const UV_CATEGORY_LABELS = defineTexts({
  low: ['UV: low', 'UV : faible'],
  moderate: ['UV: moderate', 'UV : modéré'],
  high: ['UV: high', 'UV : élevé'],
  veryHigh: ['UV: very high', 'UV : très élevé'],
  extreme: ['UV: extreme', 'UV : extrême'],
});
