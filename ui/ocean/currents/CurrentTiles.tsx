import { useMemo } from 'react';
import { TileLayer, WMSTileLayer } from 'react-leaflet';
import { HOUR_MS } from '../../../common/utcTime';
import { useNow } from '../../core/kit/useNow';
import { useRestingView } from '../../core/map/useChartView';
import type { AnswerState } from '../../core/net/answer';
import { useReportState } from '../../core/net/reportState';
import { service } from '../../core/net/services';
import { pictures as texts } from '../oceanTexts';
import { usePictureTiles } from '../usePictureTiles';
import { CMEMS_STEP_HOURS, SHOM_LAYER, SHOM_STEP_HOURS, shomLack, useModelStep } from './currentPictures';

const CAME: AnswerState = { phase: 'ready', fetchedAt: null, isOld: false };
const REST_MS = 300;

/** Pictures of the surface currents in the Channel and the Bay of Biscay. */
export function ShomSurfaceCurrentsLayer() {
  const at = useModelStep(SHOM_STEP_HOURS);
  const lack = shomLack(useRestingView(REST_MS), at, useNow(HOUR_MS));
  return lack ? <NoPicture lack={lack} /> : <ShomPicture at={at} />;
}

function NoPicture({ lack }: { lack: 'shomWaters' | 'shomDays' }) {
  useReportState(useMemo(() => ({ phase: 'nothing', reason: { text: texts[lack] } }) as const, [lack]));
  return null;
}

function ShomPicture({ at }: { at: number }) {
  const { round, eventHandlers } = usePictureTiles(CAME);
  // Another record loads all tiles anew, even when it says the same.
  const params = useMemo(() => {
    const time = new Date(at).toISOString();
    return { layers: SHOM_LAYER, format: 'image/png', transparent: true, version: '1.1.1', time };
  }, [at]);
  return (
    <WMSTileLayer
      key={`${at} ${round}`}
      url={service('shomCurrents').url}
      params={params}
      opacity={0.6}
      attribution='&copy; <a href="https://data.shom.fr">SHOM</a>'
      eventHandlers={eventHandlers}
    />
  );
}

/** Pictures of the surface currents of all oceans. */
export function CmemsCurrentsLayer() {
  const time = new Date(useModelStep(CMEMS_STEP_HOURS)).toISOString();
  const { round, eventHandlers } = usePictureTiles(CAME);
  return (
    <TileLayer
      key={`${time} ${round}`}
      url={`${service('copernicusCurrents').url}&time=${time}`}
      opacity={0.5}
      attribution='&copy; <a href="https://marine.copernicus.eu">Copernicus Marine Service</a>'
      eventHandlers={eventHandlers}
    />
  );
}
