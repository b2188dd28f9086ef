import { memo, useEffect, useMemo } from 'react';
import { AreaSelectLayer } from '../core/map/AreaSelectLayer';
import { chartTimeOf, type ForecastClock } from './chart/chartTime';
import { ForecastGridLayer } from './chart/ForecastGridLayer';
import { GribOverlayLayer } from './chart/GribOverlayLayer';
import { useForecastView } from './chart/useForecastView';
import { useGribStack } from './grib/files/useGribStack';

interface ForecastLayerProps extends ForecastClock {
  gribTimeStep: number;
  showForecast: boolean;
}

/** The weather on the main chart: of the forecast file in use, else of the public forecast. */
export const ForecastLayer = memo(({ showForecast, gribTimeStep, ...clock }: ForecastLayerProps) => {
  const { today, forecastDay, forecastHour } = clock;
  const gribFile = useGribStack((s) => s.gribFile);
  const view = useForecastView();
  const time = useMemo(
    () => chartTimeOf(today, forecastDay, forecastHour),
    [today, forecastDay, forecastHour],
  );
  const { viewMode, windStyles, waveSubMode, area, areaUse } = view;
  if (gribFile) {
    return (
      <GribOverlayLayer
        gribFile={gribFile}
        timeStepIndex={gribTimeStep}
        viewMode={viewMode}
        windStyles={windStyles}
        waveSubMode={waveSubMode}
      />
    );
  }
  if (!showForecast) return null;
  return (
    <ForecastGridLayer
      time={time}
      forecastBounds={areaUse === 'forecast' ? area : undefined}
      viewMode={viewMode}
      windStyles={windStyles}
      waveSubMode={waveSubMode}
    />
  );
});

/** The box that the forecast is fetched for. One taken from the route can't be moved. */
export function ForecastArea() {
  const { area, areaSource, drawingArea, setArea, endDrawing } = useForecastView();
  useEffect(() => endDrawing, [endDrawing]);
  return (
    <AreaSelectLayer
      active={drawingArea !== null}
      bounds={area}
      onBoundsChange={setArea}
      onDrawEnd={endDrawing}
      interactive={areaSource === 'zone'}
    />
  );
}
