/*
 * Connects React with SymbolMarks: it thins the symbols for the current zoom and hands them to one
 * long-lived instance, which updates the markers on the chart.
 */
import './symbols.css';
import type { LayerGroup, Map as LeafletMap } from 'leaflet';
import { memo, useCallback, useEffect, useMemo, useRef } from 'react';
import { useZoom } from '../../core/map/useChartView';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import { type PlacedSymbol, SymbolMarks } from './SymbolMarks';
import { thinSymbols } from './thinning';

interface SymbolLayerProps {
  symbols: readonly PlacedSymbol[];
  /** Step of the symbols' regular grid. If given, only as many are drawn as have room. */
  gridDeg?: number;
}

/** Draws weather symbols with tooltips. */
export const SymbolLayer = memo(({ symbols, gridDeg }: SymbolLayerProps) => {
  const zoom = useZoom();
  const visibleSymbols = useMemo(() => {
    const [first] = symbols;
    // The first symbol's size stands for all of them when the room is worked out. An empty list or
    // a missing grid step skips the thinning.
    return first && gridDeg ? thinSymbols(symbols, gridDeg, zoom, first.symbol) : symbols;
  }, [symbols, gridDeg, zoom]);
  const marks = useRef<SymbolMarks>(null);
  // Stays the same across renders, so that new symbols reach the existing instance and its markers
  // can be reused.
  const draw = useCallback((group: LayerGroup, map: LeafletMap) => {
    const symbolMarks = new SymbolMarks(group, map);
    marks.current = symbolMarks;
    return () => symbolMarks.stop();
  }, []);
  useLayerGroup(draw);
  useEffect(() => marks.current?.show(visibleSymbols), [visibleSymbols]);
  return null;
});
