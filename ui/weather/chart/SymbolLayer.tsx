import './symbols.css';
import { divIcon, type LayerGroup, marker } from 'leaflet';
import { memo, useCallback } from 'react';
import { type LatLng, unwrapLongitude } from '../../../common/sphere';
import { useCentreLongitude } from '../../core/map/useChartView';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import type { ChartSymbol } from './symbols';

export interface PlacedSymbol extends LatLng {
  symbol: ChartSymbol;
  /** Worked out between places that have data. */
  faded?: boolean;
  /** Written when the pointer comes to it. */
  tooltip: () => string;
}

const FADED = 0.45;

/** Weather symbols with their tooltips. */
export const SymbolLayer = memo(({ symbols }: { symbols: readonly PlacedSymbol[] }) => {
  const centreLng = useCentreLongitude();
  const draw = useCallback(
    (group: LayerGroup) => {
      for (const { lat, lng, symbol, faded, tooltip } of symbols) {
        const { html, width, height } = symbol;
        const icon = divIcon({ className: 'weather-symbol', html, iconSize: [width, height] });
        marker([lat, unwrapLongitude(lng, centreLng)], { icon, keyboard: false, opacity: faded ? FADED : 1 })
          .bindTooltip(tooltip, { direction: 'top', offset: [0, -height / 2] })
          .addTo(group);
      }
    },
    [symbols, centreLng],
  );
  useLayerGroup(draw);
  return null;
});
