import { useCallback, useEffect, useMemo, useState } from 'react';
import type { LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { asyncEffect } from '../../core/asyncEffect';
import type { Message } from '../../core/i18n/texts';
import { useNow } from '../../core/kit/useNow';
import { useBeyondFile, useOnHandForWarnings, usePlaceForecasts } from '../../weather/at/useWeatherAt';
import { everyHour } from '../../weather/at/weatherAt';
import { fullHour, NIGHT_HOURS, type ProtectionHour, protectionHours } from './protection';
import { protection as texts } from './protectionTexts';
import type { ShelterSector } from './sectors';
import { computeShelterSectors, type Terrain } from './terrain';

export type Protection =
  | { phase: 'loading' }
  | { phase: 'unavailable'; reason: Message }
  /** The hours begin with the present one, whose wind is known. */
  | { phase: 'ready'; sectors: readonly ShelterSector[]; hours: readonly ProtectionHour[] };

/** The surroundings of a place; null until they are known. */
function useTerrain({ lat, lng }: LatLng, round: number): Terrain | null {
  const [found, setFound] = useState<{ of: string; terrain: Terrain } | null>(null);
  const of = `${lat} ${lng}`;
  // biome-ignore lint/correctness/useExhaustiveDependencies: each round asks again
  useEffect(
    () =>
      asyncEffect(async (signal) =>
        setFound({ of, terrain: await computeShelterSectors({ lat, lng }, signal) }),
      ),
    [of, lat, lng, round],
  );
  return found?.of === of ? found.terrain : null;
}

/** How a place is sheltered, now and through the next night. Has what isn't known fetched while it is shown. */
export function useProtection({ lat, lng }: LatLng): { protection: Protection; refresh: () => void } {
  const [round, setRound] = useState(0);
  const now = useNow(HOUR_MS);
  const places = useMemo(() => [{ lat, lng }], [lat, lng]);
  const forecast = usePlaceForecasts(useBeyondFile(places, now, ['wind', 'sea']));
  const terrain = useTerrain({ lat, lng }, round);
  const onHand = useOnHandForWarnings();
  const hours = useMemo(() => {
    const coming = everyHour(onHand, { lat, lng }, fullHour(now), NIGHT_HOURS + 1);
    return terrain?.phase === 'ready' ? protectionHours(terrain.sectors, coming) : [];
  }, [onHand, lat, lng, now, terrain]);
  const { retry } = forecast;
  const refresh = useCallback(() => {
    setRound((count) => count + 1);
    retry();
  }, [retry]);

  const unavailable = (reason: Message): Protection => ({ phase: 'unavailable', reason });
  const protection = ((): Protection => {
    if (!terrain) return { phase: 'loading' };
    if (terrain.phase === 'failed') return unavailable(terrain.reason);
    if (terrain.phase === 'onLand') return unavailable({ text: texts.onLand });
    if (hours[0]?.scores) return { phase: 'ready', sectors: terrain.sectors, hours };
    return forecast.phase === 'loading' ? { phase: 'loading' } : unavailable({ text: texts.noWind });
  })();
  return { protection, refresh };
}
