import type { LeafletEventHandlerFnMap, TileEvent } from 'leaflet';
import { useMemo, useReducer, useState } from 'react';
import { TileLayer } from 'react-leaflet';
import { useText } from '../core/i18n/texts';
import { CLOSEST_ZOOM, SEAMARKS_FROM_ZOOM } from '../core/map/baseMaps';
import { comesThroughHost, tileTemplate } from '../core/map/tileTemplate';
import { useZoom } from '../core/map/useChartView';
import { useZoomNote } from '../core/map/useZoomNote';
import { useReportState } from '../core/net/reportState';
import { service } from '../core/net/services';
import { useOfflineStatus } from '../core/net/useOfflineStatus';
import { seamark as texts } from './texts';

/** Draws OpenSeaMap's tiles with buoys, beacons and lights above the base map. */
export function SeamarkTiles() {
  const [attempt, retry] = useReducer((count: number) => count + 1, 0);
  return <Tiles key={attempt} retry={retry} />;
}

/** The tile layer. Reports tiles that failed to load: otherwise water with missing marks would look like water without any. */
function Tiles({ retry }: { retry: () => void }) {
  const t = useText();
  const online = useOfflineStatus((s) => s.online);
  useZoomNote(t(texts.layer), useZoom() < SEAMARKS_FROM_ZOOM);
  const [failedTiles, setFailedTiles] = useState<readonly HTMLElement[]>([]);
  const handlers = useMemo(
    (): LeafletEventHandlerFnMap => ({
      tileerror: ({ tile }) => setFailedTiles((tiles) => [...tiles, tile]),
      tileunload: ({ tile: unloaded }: TileEvent) =>
        setFailedTiles((tiles) =>
          tiles.includes(unloaded) ? tiles.filter((tile) => tile !== unloaded) : tiles,
        ),
    }),
    [],
  );
  // Most tiles don't exist, because the sea there has no marks. Only with the host or with CORS can a tile that doesn't exist
  // be told from a failed request. Offline, each missing tile counts as failed.
  const canTellFailures = comesThroughHost('seamarkTiles') || service('seamarkTiles').fromPage || !online;
  const hasFailed = canTellFailures && failedTiles.length > 0;
  useReportState(
    useMemo(() => (hasFailed ? { phase: 'failed', reason: t(texts.missing) } : null), [hasFailed, t]),
    retry,
  );
  return (
    <TileLayer
      url={tileTemplate('seamarkTiles')}
      attribution='&copy; <a href="https://www.openseamap.org">OpenSeaMap</a> contributors'
      minZoom={SEAMARKS_FROM_ZOOM}
      maxZoom={CLOSEST_ZOOM}
      maxNativeZoom={18}
      opacity={0.8}
      zIndex={2}
      eventHandlers={handlers}
    />
  );
}
