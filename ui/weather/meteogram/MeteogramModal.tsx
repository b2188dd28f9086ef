/*
 * Shows the meteogram in a dialog while the store `useMeteogram` holds a place, and clears that
 * place on closing. The forecasts are requested for the place, but the hours are computed from all
 * loaded weather. Hence the diagram appears as soon as there are hours, and the phase of the
 * request only matters without them.
 */
import { useMemo } from 'react';
import type { LatLng } from '../../../common/sphere';
import { DAY_MS } from '../../../common/utcTime';
import { formatLatLng } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { Dialog } from '../../core/kit/Dialog';
import { Failed, Waiting } from '../../core/kit/phases';
import { useOfflineStatus } from '../../core/net/useOfflineStatus';
import { useLoadedWeather, usePlaceForecasts } from '../at/useWeatherAt';
import { WeatherOrigins } from '../at/WeatherOrigins';
import { trimmedHourlyWeather } from '../at/weatherAt';
import { MeteogramChart } from './MeteogramChart';
import { METEOGRAM_HOURS } from './meteogramLayout';
import { meteogram } from './texts';
import { closeMeteogram, useMeteogram } from './useMeteogram';

/** Dialog with the forecast of six days for a place that was chosen on the chart. */
export function MeteogramModal() {
  const place = useMeteogram((s) => s.place);
  // The inner component is mounted only with a place, so nothing is requested while the dialog is
  // closed.
  return place && <Meteogram {...place} />;
}

function Meteogram({ lat, lng }: LatLng) {
  const t = useText();
  const { phase, retry } = usePlaceForecasts([{ lat, lng }]);
  const isOffline = useOfflineStatus((s) => !s.online);
  const loadedWeather = useLoadedWeather();
  const hours = useMemo(() => {
    // The last UTC midnight: at 14:30 UTC the diagram starts at 00:00 of the same day. It is
    // computed again only when the weather or the place changes.
    const today = Math.floor(Date.now() / DAY_MS) * DAY_MS;
    return trimmedHourlyWeather(loadedWeather, { lat, lng }, today, METEOGRAM_HOURS);
  }, [loadedWeather, lat, lng]);
  return (
    <Dialog
      onClose={closeMeteogram}
      size={780}
      title={`${t(meteogram.title)} · ${formatLatLng(lat, lng, 2)}`}
    >
      {hours.length > 0 ? (
        <>
          <WeatherOrigins values={hours.flatMap(({ wind, pressure }) => [wind, pressure])} />
          <MeteogramChart hours={hours} />
        </>
      ) : phase === 'loading' ? (
        <Waiting lines={6}>{t(meteogram.loading)}</Waiting>
      ) : (
        <Failed isOffline={isOffline} title={t(meteogram.error)} onRetry={retry} />
      )}
    </Dialog>
  );
}
