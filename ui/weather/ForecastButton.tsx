import { CloudSun } from 'lucide-react';
import { useText } from '../core/i18n/texts';
import { Announcement } from '../core/kit/Announcement';
import { common } from '../core/kit/texts';
import { MapButton } from '../core/map/MapButton';
import { toggleOverlay, useOverlays } from '../core/session/overlays';
import { closeSidebar, hasRoomForOne } from '../core/session/useSidebar';
import { ownArea, useForecastAreas } from './areas/useForecastAreas';
import { forecast, weather } from './texts';

/** Switches the forecast on the chart on and off. */
export function ForecastButton() {
  const t = useText();
  const on = useOverlays((s) => s.showForecast);
  const press = () => {
    toggleOverlay('showForecast');
    if (!on && hasRoomForOne()) closeSidebar(); // there is no room for both the sidebar and the forecast's time ruler
  };
  return (
    <>
      <LoadAnnouncement />
      <MapButton
        label={t(forecast.title)}
        icon={CloudSun}
        tooltip={t(forecast.title)}
        tour="tour-forecast-button"
        on={on}
        onPress={press}
      />
    </>
  );
}

/** Tells a screen reader that the forecast has arrived or failed. */
function LoadAnnouncement() {
  const t = useText();
  const load = useForecastAreas((s) => s.load);
  const isLoaded = useForecastAreas((s) => ownArea(s) !== null);
  const failed = load.phase === 'failed' ? `${t(weather.failed)}${t(common.colon)} ${t(load.reason)}` : '';
  return <Announcement>{load.phase === 'idle' && isLoaded ? t(forecast.loaded) : failed}</Announcement>;
}
