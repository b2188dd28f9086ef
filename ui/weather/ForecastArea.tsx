import { useEffect } from 'react';
import { AreaSelectLayer } from '../core/map/AreaSelectLayer';
import { useForecastView } from './chart/useForecastView';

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
