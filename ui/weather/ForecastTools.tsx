import { Button } from '@mantine/core';
import { X } from 'lucide-react';
import { useText } from '../core/i18n/texts';
import { IconButton } from '../core/kit/IconButton';
import { common } from '../core/kit/texts';
import { useEscape } from '../core/kit/useEscape';
import { loadVisibleArea } from './areaOnChart';
import { useForecastView } from './chart/useForecastView';
import { weather } from './texts';
import { useIsForecastOutOfView } from './useIsForecastOutOfView';

/** The button in the forecast panel's head: cancels drawing a zone, or loads the forecast for the visible area. */
export function ForecastTools() {
  const t = useText();
  const { drawingArea, endDrawing } = useForecastView();
  const isElsewhere = useIsForecastOutOfView();
  useEscape(drawingArea !== null, endDrawing);
  if (drawingArea) return <IconButton icon={X} label={t(common.cancel)} onClick={endDrawing} />;
  return (
    isElsewhere && (
      <Button size="compact-sm" onClick={() => loadVisibleArea()}>
        {t(weather.loadHere)}
      </Button>
    )
  );
}
