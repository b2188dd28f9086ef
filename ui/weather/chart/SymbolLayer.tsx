import './symbols.css';
import { divIcon, type LayerGroup, marker } from 'leaflet';
import { memo, useCallback, useMemo } from 'react';
import { type LatLng, unwrapLongitude } from '../../../common/sphere';
import { LETS_MENU_THROUGH } from '../../core/map/ChartMenu';
import { useCentreLongitude, useZoom } from '../../core/map/useChartView';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import type { ChartSymbol } from './symbols';
import { thinned } from './thinning';

export interface PlacedSymbol extends LatLng {
  symbol: ChartSymbol;
  /** Worked out between places that have data. */
  faded?: boolean;
  /** Written when the pointer comes to it. */
  tooltip: () => string;
}

const FADED = 0.45;

interface SymbolLayerProps {
  symbols: readonly PlacedSymbol[];
  /** Of a grid with steps of so many degrees, only the symbols that have room are drawn. */
  gridDeg?: number;
}

/** Weather symbols with their tooltips. */
export const SymbolLayer = memo(({ symbols, gridDeg }: SymbolLayerProps) => {
  const centreLng = useCentreLongitude();
  const zoom = useZoom();
  const shown = useMemo(() => {
    const [first] = symbols;
    return first && gridDeg ? thinned(symbols, gridDeg, zoom, first.symbol) : symbols;
  }, [symbols, gridDeg, zoom]);
  const draw = useCallback(
    (group: LayerGroup) => {
      for (const { lat, lng, symbol, faded, tooltip } of shown) {
        const { html, width, height } = symbol;
        const icon = divIcon({
          className: `weather-symbol ${LETS_MENU_THROUGH}`,
          html,
          iconSize: [width, height],
        });
        marker([lat, unwrapLongitude(lng, centreLng)], { icon, opacity: faded ? FADED : 1 })
          .bindTooltip(tooltip, { direction: 'top', offset: [0, -height / 2] })
          .addTo(group);
      }
    },
    [shown, centreLng],
  );
  useLayerGroup(draw);
  return null;
});
