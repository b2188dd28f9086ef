import { type LayerGroup, rectangle } from 'leaflet';
import { useCallback, useMemo } from 'react';
import { shiftsIntoView } from '../../common/sphere';
import { LETS_MENU_THROUGH } from '../core/map/ChartMenu';
import { escapeHtml } from '../core/map/markup';
import { useLayerGroup } from '../core/map/useLayerGroup';
import { type AnswerState, LOADING, READY } from '../core/net/answer';
import { useReportState } from '../core/net/reportState';
import { useVisibleWorld } from '../geo/climate/useVisibleWorld';
import type { MbtilesChartRecord } from './chartDatabase';
import { eastOf } from './chartList';
import { missingCharts } from './chartTexts';
import { useActiveMbtilesCharts } from './useActiveMbtilesCharts';

const CHART_FOOTPRINT_COLORS = [
  '#38bdf8',
  '#34d399',
  '#fbbf24',
  '#a78bfa',
  '#fb7185',
  '#2dd4bf',
  '#f97316',
  '#818cf8',
];

/** Returns a chart's area in square degrees. */
function areaOf({ bounds: [west, south, east, north] = [0, 0, 0, 0] }: MbtilesChartRecord): number {
  return (eastOf(west, east) - west) * (north - south);
}

const NO_CHARTS: AnswerState = { phase: 'nothing', reason: { text: missingCharts.none }, isViewEmpty: true };

/** The load state of the list of charts. */
function useListState(): AnswerState {
  const listing = useActiveMbtilesCharts((s) => s.listing);
  const isEmpty = useActiveMbtilesCharts((s) => s.allCharts.length === 0);
  return useMemo(() => {
    if (listing.phase === 'failed') return { phase: 'failed', reason: listing.message };
    if (listing.phase === 'loading') return LOADING;
    return isEmpty ? NO_CHARTS : READY;
  }, [listing, isEmpty]);
}

/** Draws the bounds of each chart in the library. A click puts the chart on the map, or takes it off. */
export function MBTilesBoundsLayer() {
  const charts = useActiveMbtilesCharts((s) => s.allCharts);
  const entries = useActiveMbtilesCharts((s) => s.activeEntries);
  const { toggleChart, refreshCharts } = useActiveMbtilesCharts.getState();
  useReportState(useListState(), refreshCharts);
  const visibleWorld = useVisibleWorld();
  const draw = useCallback(
    (group: LayerGroup) => {
      // Small charts are drawn last. Otherwise the chart of a coast would take the clicks on the chart of a harbour within it.
      const largestFirst = [...charts.entries()].sort(([, a], [, b]) => areaOf(b) - areaOf(a));
      for (const [i, { id, name, bounds }] of largestFirst) {
        if (!bounds) continue;
        const active = entries.some((entry) => entry.id === id);
        const color = CHART_FOOTPRINT_COLORS[i % CHART_FOOTPRINT_COLORS.length];
        const look = active
          ? { weight: 2, fillOpacity: 0.15 }
          : { weight: 1, fillOpacity: 0.05, dashArray: '4 4' };
        const label = `<small style="font-family: 'B612 Mono', monospace">${escapeHtml(name)}${active ? ' ✓' : ''}</small>`;
        const [west, south, foldedEast, north] = bounds;
        const east = eastOf(west, foldedEast);
        for (const shift of shiftsIntoView(visibleWorld, west, east)) {
          const corners: [number, number][] = [
            [south, west + shift],
            [north, east + shift],
          ];
          rectangle(corners, { color, ...look, className: LETS_MENU_THROUGH })
            .bindTooltip(label, { sticky: true })
            .on('click', () => toggleChart(id))
            .addTo(group);
        }
      }
    },
    [charts, entries, toggleChart, visibleWorld],
  );
  useLayerGroup(draw);
  return null;
}
