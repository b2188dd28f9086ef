import { CloudSun } from 'lucide-react';
import { useText } from '../core/i18n/texts';
import { MapButton } from '../core/map/MapButton';
import { toggleOverlay, useOverlays } from '../core/session/overlays';
import { forecast } from './texts';

export function ForecastButton() {
  const t = useText();
  return (
    <MapButton
      label={t(forecast.title)}
      icon={CloudSun}
      tooltip={t(forecast.title)}
      tour="tour-forecast-button"
      on={useOverlays((s) => s.showForecast)}
      onPress={() => toggleOverlay('showForecast')}
    />
  );
}
