import { Button } from '@mantine/core';
import { type ReactNode, useMemo } from 'react';
import { createPortal } from 'react-dom';
import { LibraryCharts } from '../../charts/LibraryCharts';
import { MBTilesBoundsLayer } from '../../charts/MBTilesBoundsLayer';
import { useActiveMbtilesCharts } from '../../charts/useActiveMbtilesCharts';
import { useText } from '../../core/i18n/texts';
import { Boundary, type PartFailure, useFailureReason } from '../../core/kit/Boundary';
import { Notice } from '../../core/kit/signals';
import { common } from '../../core/kit/texts';
import { MeasureLayer } from '../../core/map/MeasureLayer';
import { PickTool } from '../../core/map/PickTool';
import { LayerOrder } from '../../core/map/useLayerGroup';
import { type OverlaySettings, useOverlays } from '../../core/session/overlays';
import { addMeasurePoint, pickCoordinates } from '../actions';
import { layers } from '../features';
import { Registered } from '../Registered';
import { type AppState, useApp } from '../state';
import { map } from '../texts';
import { BrokenLayer } from './layerStates';

type ChartState = AppState & { overlays: OverlaySettings };

interface LayerRow {
  id: string;
  order: number;
  /** When the layer exists; always, without it. */
  when?: (app: ChartState) => boolean;
  view: (app: ChartState) => ReactNode;
}

const LAYERS: readonly LayerRow[] = [
  { id: 'libraryCharts', order: 0.5, view: () => <LibraryCharts /> },
  { id: 'chartBounds', order: 60, when: (s) => s.overlays.showChartBounds, view: () => <ChartBounds /> },
  {
    id: 'measure',
    order: 90,
    view: (s) => (
      <MeasureLayer active={s.measureMode} points={s.measurePoints} onAddPoint={addMeasurePoint} />
    ),
  },
  { id: 'pick', order: 91, view: (s) => <PickTool active={s.coordinatePicking} onPick={pickCoordinates} /> },
];

function ChartBounds() {
  const charts = useActiveMbtilesCharts((s) => s.allCharts);
  const entries = useActiveMbtilesCharts((s) => s.activeEntries);
  const toggleChart = useActiveMbtilesCharts((s) => s.toggleChart);
  const activeIds = useMemo(() => new Set(entries.map(({ id }) => id)), [entries]);
  return <MBTilesBoundsLayer charts={charts} activeIds={activeIds} onToggle={toggleChart} />;
}

function Row({ when, view }: LayerRow) {
  const app = { ...useApp(), overlays: useOverlays() };
  return (when?.(app) ?? true) && <Boundary failed={LayerFailed}>{view(app)}</Boundary>;
}

/** Everything drawn on the chart, lowest first. */
const DRAWN = [
  ...LAYERS.map((row) => ({ ...row, element: <Row {...row} /> })),
  ...layers.map((layer) => ({
    ...layer,
    element: (
      <Registered
        entry={layer}
        switchKey={layer.switch?.key}
        failed={layer.switch ? BrokenLayer : LayerFailed}
      />
    ),
  })),
].sort((a, b) => a.order - b.order);

export function ChartLayers() {
  return DRAWN.map(({ id, element }, rank) => (
    <LayerOrder.Provider key={id} value={rank + 1}>
      {element}
    </LayerOrder.Provider>
  ));
}

/** Where the chart says what it can't draw. */
export const CHART_NOTES_ID = 'chart-notes';

function LayerFailed(failure: PartFailure) {
  const t = useText();
  const reason = useFailureReason(failure);
  const notes = document.getElementById(CHART_NOTES_ID);
  if (!notes) return null;
  return createPortal(
    <Notice
      strip
      signal="danger"
      action={
        <Button size="compact-xs" onClick={failure.retry}>
          {t(common.tryAgain)}
        </Button>
      }
    >
      {t(map.layerFailed, { reason })}
    </Notice>,
    notes,
  );
}
