import { Button } from '@mantine/core';
import { X } from 'lucide-react';
import { useText } from '../core/i18n/texts';
import { IconButton } from '../core/kit/IconButton';
import { common } from '../core/kit/texts';
import { useEscape } from '../core/kit/useEscape';
import { useChartPlace } from '../core/session/useChartPlace';
import { hasLeft, loadHere } from './areaOnChart';
import { useForecastView } from './chart/useForecastView';
import { useGribStack } from './grib/files/useGribStack';
import { weather } from './texts';

/** In the forecast's head: ends the drawing of a zone, or fetches the forecast where the chart has left its area. */
export function ForecastTools() {
  const t = useText();
  const { area, drawingArea, endDrawing } = useForecastView();
  const hasFile = useGribStack((s) => s.gribFile !== null);
  const isElsewhere = useChartPlace(({ center }) => area !== null && hasLeft(area, center));
  useEscape(drawingArea !== null, endDrawing);
  if (drawingArea) return <IconButton icon={X} label={t(common.cancel)} onClick={endDrawing} />;
  return (
    isElsewhere &&
    !hasFile && (
      <Button size="compact-sm" onClick={() => loadHere()}>
        {t(weather.loadHere)}
      </Button>
    )
  );
}
