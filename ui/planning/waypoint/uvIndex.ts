import * as v from 'valibot';
import { defineTexts } from '../../core/i18n/texts';
import { ask } from '../../core/net/ask';

const UvIndex = v.pipe(
  v.object({ current: v.object({ uvi: v.optional(v.number()) }) }),
  v.transform(({ current }) => current.uvi ?? null),
);

/** The current UV index; null if unknown, for example without the sailor's API key. */
export async function fetchUvIndex(lat: number, lng: number): Promise<number | null> {
  const path = `/data/3.0/onecall?lat=${lat.toFixed(2)}&lon=${lng.toFixed(2)}&appid={key}&units=metric&exclude=minutely,hourly,daily,alerts`;
  const answer = await ask('openWeatherMap', path, UvIndex);
  return answer.phase === 'ready' && !answer.isOld ? answer.value : null; // a stale index is wrong, since the sun has moved
}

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
