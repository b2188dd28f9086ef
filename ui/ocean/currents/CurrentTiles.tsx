import { useMemo } from 'react';
import { TileLayer, WMSTileLayer } from 'react-leaflet';
import { HOUR_MS } from '../../../common/utcTime';
import { useNow } from '../../core/kit/useNow';
import { useRestingView } from '../../core/map/useChartView';
import { READY } from '../../core/net/answer';
import { useReportState } from '../../core/net/reportState';
import { service } from '../../core/net/services';
import { pictures as texts } from '../oceanTexts';
import { useTileLoadState } from '../useTileLoadState';
import {
  CMEMS_STEP_HOURS,
  missingShomReason,
  SHOM_LAYER,
  SHOM_STEP_HOURS,
  useModelStep,
} from './currentPictures';

const REST_MS = 300;

/** Map layer: surface currents in the Channel and the Bay of Biscay, as images from SHOM, the French hydrographic office. */
export function ShomSurfaceCurrentsLayer() {
  const timeMs = useModelStep(SHOM_STEP_HOURS);
  const reason = missingShomReason(useRestingView(REST_MS), timeMs, useNow(HOUR_MS));
  return reason ? <NoPicture reason={reason} /> : <ShomPicture timeMs={timeMs} />;
}

/** Renders nothing. Reports at the layer's switch why SHOM has no images. */
function NoPicture({ reason }: { reason: 'shomWaters' | 'shomDays' }) {
  useReportState(useMemo(() => ({ phase: 'nothing', reason: { text: texts[reason] } }) as const, [reason]));
  return null;
}

function ShomPicture({ timeMs }: { timeMs: number }) {
  const { attempt, eventHandlers } = useTileLoadState(READY);
  // Memoised: the layer reloads all its tiles when it gets a new object, even an equal one.
  const params = useMemo(() => {
    const time = new Date(timeMs).toISOString();
    return { layers: SHOM_LAYER, format: 'image/png', transparent: true, version: '1.1.1', time };
  }, [timeMs]);
  return (
    <WMSTileLayer
      key={`${timeMs} ${attempt}`}
      url={service('shomCurrents').url}
      params={params}
      opacity={0.6}
      attribution='&copy; <a href="https://data.shom.fr">SHOM</a>'
      eventHandlers={eventHandlers}
    />
  );
}

/** Map layer: surface currents of all oceans, as images from Copernicus, the EU's earth observation service. */
export function CmemsCurrentsLayer() {
  const time = new Date(useModelStep(CMEMS_STEP_HOURS)).toISOString();
  const { attempt, eventHandlers } = useTileLoadState(READY);
  return (
    <TileLayer
      key={`${time} ${attempt}`}
      url={`${service('copernicusCurrents').url}&time=${time}`}
      opacity={0.5}
      attribution='&copy; <a href="https://marine.copernicus.eu">Copernicus Marine Service</a>'
      eventHandlers={eventHandlers}
    />
  );
}
