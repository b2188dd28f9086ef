import { CloudSun } from 'lucide-react';
import { useText } from '../core/i18n/texts';
import { MapButton } from '../core/map/MapButton';
import { openPanel } from '../core/session/chartPanels';
import { toggleOverlay, useOverlays } from '../core/session/overlays';
import { useShown } from '../core/session/useShown';
import { useForecastView } from './chart/useForecastView';
import { forecast } from './texts';

/** With no weather on the chart yet, the first step is in the panel. */
function press() {
  toggleOverlay('showForecast');
  const isEmpty = useForecastView.getState().area === null && useShown.getState().steps === null;
  if (useOverlays.getState().showForecast && isEmpty) openPanel('forecast');
}

export function ForecastButton() {
  const t = useText();
  return (
    <MapButton
      label={t(forecast.title)}
      icon={CloudSun}
      tooltip={t(forecast.title)}
      tour="tour-forecast-button"
      on={useOverlays((s) => s.showForecast)}
      onPress={press}
    />
  );
}
