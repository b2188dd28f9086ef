import { useMemo } from 'react';
import type { LatLng } from '../../../common/sphere';
import { DAY_MS } from '../../../common/utcTime';
import { formatLatLng } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { Dialog } from '../../core/kit/Dialog';
import { Failed, Waiting } from '../../core/kit/phases';
import { useOfflineStatus } from '../../core/net/useOfflineStatus';
import { usePlaceForecasts, useWeatherOnHand } from '../at/useWeatherAt';
import { WeatherOrigins } from '../at/WeatherOrigins';
import { weatherHours } from '../at/weatherAt';
import { MeteogramChart } from './MeteogramChart';
import { METEOGRAM_HOURS } from './meteogramLayout';
import { meteogram } from './texts';
import { closeMeteogram, useMeteogram } from './useMeteogram';

/** Dialog with the forecast of six days for a place that was chosen on the chart. */
export function MeteogramModal() {
  const at = useMeteogram((s) => s.at);
  return at && <Meteogram {...at} />;
}

function Meteogram({ lat, lng }: LatLng) {
  const t = useText();
  const { phase, retry } = usePlaceForecasts([{ lat, lng }]);
  const isOffline = useOfflineStatus((s) => !s.online);
  const onHand = useWeatherOnHand();
  const hours = useMemo(() => {
    const today = Math.floor(Date.now() / DAY_MS) * DAY_MS;
    return weatherHours(onHand, { lat, lng }, today, METEOGRAM_HOURS);
  }, [onHand, lat, lng]);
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
