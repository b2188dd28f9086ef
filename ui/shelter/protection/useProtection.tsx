/*
 * Joins the terrain around a place with its hourly weather into one state for display. The terrain
 * is computed in an effect and stored with its place; the scores are derived from it and the
 * weather, and follow when either changes. Terrain is judged before wind, so a failure there or a
 * place on land is reported whatever the forecast says.
 */
import { useCallback, useEffect, useMemo, useState } from 'react';
import type { LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { asyncEffect } from '../../core/asyncEffect';
import type { Message } from '../../core/i18n/texts';
import { useNow } from '../../core/kit/useNow';
import { useLoadedWeatherForWarnings, usePlaceForecasts } from '../../weather/at/useWeatherAt';
import { hourlyWeather } from '../../weather/at/weatherAt';
import { type ProtectionHour, protectionHours, STAY_HOURS, startOfHour } from './protection';
import { protection as texts } from './protectionTexts';
import type { ShelterSector } from './sectors';
import { computeShelterSectors, type Terrain } from './terrain';

export type Protection =
  | { phase: 'loading' }
  | { phase: 'unavailable'; reason: Message }
  /** `hours` begins with the current hour, whose wind is always known. */
  | { phase: 'ready'; sectors: readonly ShelterSector[]; hours: readonly ProtectionHour[] };

/** The terrain around a place; null while it loads. A new `refreshCount` requests it again. */
function useTerrain({ lat, lng }: LatLng, refreshCount: number): Terrain | null {
  const [loaded, setLoaded] = useState<{ place: string; terrain: Terrain } | null>(null);
  // Identifies the place by value, as callers may pass a new object on each render.
  const place = `${lat} ${lng}`;
  // biome-ignore lint/correctness/useExhaustiveDependencies: a refresh requests it again
  useEffect(
    () =>
      asyncEffect(async (signal) =>
        setLoaded({ place, terrain: await computeShelterSectors({ lat, lng }, signal) }),
      ),
    [place, lat, lng, refreshCount],
  );
  // The terrain of the previous place stays stored until the new one arrives, and must not be
  // shown for the wrong position. During a refresh the place is unchanged, so its old terrain
  // remains visible.
  return loaded?.place === place ? loaded.terrain : null;
}

/** The protection of a place for the next 24 hours. Fetches missing terrain and forecasts. */
export function useProtection({ lat, lng }: LatLng): { protection: Protection; refresh: () => void } {
  const [refreshCount, setRefreshCount] = useState(0);
  const now = useNow(HOUR_MS);
  const places = useMemo(() => [{ lat, lng }], [lat, lng]);
  const forecast = usePlaceForecasts(places);
  const terrain = useTerrain({ lat, lng }, refreshCount);
  const onHand = useLoadedWeatherForWarnings();
  const hours = useMemo(() => {
    // Asks for 25 hours, because a stay of 24 has one at either end: at 10:20 they begin with
    // 10:00.
    const weather = hourlyWeather(onHand, { lat, lng }, startOfHour(now), STAY_HOURS + 1);
    return terrain?.phase === 'ready' ? protectionHours(terrain.sectors, weather) : [];
  }, [onHand, lat, lng, now, terrain]);
  const { retry } = forecast;
  const refresh = useCallback(() => {
    setRefreshCount((count) => count + 1);
    retry();
  }, [retry]);

  const unavailable = (reason: Message): Protection => ({ phase: 'unavailable', reason });
  const protection = (): Protection => {
    if (!terrain) return { phase: 'loading' };
    if (terrain.phase === 'failed') return unavailable(terrain.reason);
    if (terrain.phase === 'onLand') return unavailable({ text: texts.onLand });
    // Scores are null without wind, so this check upholds what `ready` promises for the current
    // hour. Later hours may still lack scores.
    if (hours[0]?.scores) return { phase: 'ready', sectors: terrain.sectors, hours };
    // Missing wind is final only once the forecast is no longer loading.
    return forecast.phase === 'loading' ? { phase: 'loading' } : unavailable({ text: texts.noWind });
  };
  return { protection: protection(), refresh };
}
