import { Button } from '@mantine/core';
import type { ReactNode } from 'react';
import { createPortal } from 'react-dom';
import { useText } from '../../core/i18n/texts';
import { Boundary, type PartFailure, useFailureReason } from '../../core/kit/Boundary';
import { lazyView } from '../../core/kit/lazyView';
import { Notice } from '../../core/kit/signals';
import { common } from '../../core/kit/texts';
import { MeasureLayer } from '../../core/map/MeasureLayer';
import { PickTool } from '../../core/map/PickTool';
import { LayerOrder } from '../../core/map/useLayerGroup';
import { type OverlaySettings, useOverlays } from '../../core/session/overlays';
import { useShownTime } from '../../core/session/useShown';
import { useIsochroneRouting } from '../../routing/useIsochroneRouting';
import { ForecastArea, ForecastLayer } from '../../weather/ForecastLayer';
import { addMeasurePoint, pickCoordinates } from '../actions';
import { useForecastClock } from '../clock';
import { layers } from '../features';
import { Registered } from '../Registered';
import { type AppState, useApp } from '../state';
import { map } from '../texts';
import { BrokenLayer } from './layerStates';

const IsochroneLayer = lazyView(async () => (await import('../../routing/IsochroneLayer')).IsochroneLayer);
const IsochroneCursor = lazyView(async () => (await import('../../routing/IsochroneLayer')).IsochroneCursor);
const BarriersLayer = lazyView(async () => (await import('../../routing/BarriersLayer')).BarriersLayer);

type ChartState = AppState & { overlays: OverlaySettings };

interface LayerRow {
  id: string;
  order: number;
  /** When the layer exists; always, without it. */
  when?: (app: ChartState) => boolean;
  view: (app: ChartState) => ReactNode;
}

const LAYERS: readonly LayerRow[] = [
  {
    id: 'forecast',
    order: 14,
    view: (s) => <Forecast key={s.mapStyle} />,
  },
  { id: 'barriers', order: 61, when: (s) => s.overlays.showBarriers, view: () => <BarriersLayer /> },
  {
    id: 'isochrones',
    order: 62.5,
    when: (s) => s.overlays.showIsochrone,
    view: (s) => <RoutedPassage showAllParetoRoutes={s.showAllParetoRoutes} />,
  },
  { id: 'forecastArea', order: 69, when: (s) => s.overlays.showForecast, view: () => <ForecastArea /> },
  {
    id: 'measure',
    order: 90,
    view: (s) => (
      <MeasureLayer active={s.measureMode} points={s.measurePoints} onAddPoint={addMeasurePoint} />
    ),
  },
  { id: 'pick', order: 91, view: (s) => <PickTool active={s.coordinatePicking} onPick={pickCoordinates} /> },
];

function Forecast() {
  const clock = useForecastClock();
  const showForecast = useOverlays((s) => s.showForecast);
  return <ForecastLayer {...clock} showForecast={showForecast} />;
}

function RoutedPassage({ showAllParetoRoutes }: { showAllParetoRoutes: boolean }) {
  const result = useIsochroneRouting((s) => s.lastResult);
  const currentTime = useShownTime();
  return (
    result && (
      <>
        <IsochroneLayer result={result} showAllParetoRoutes={showAllParetoRoutes} />
        {currentTime !== null && <IsochroneCursor result={result} currentTime={currentTime} />}
      </>
    )
  );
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
