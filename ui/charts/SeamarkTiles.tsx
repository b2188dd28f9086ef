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

/** Buoys, beacons and lights, above every base map. */
export function SeamarkTiles() {
  const online = useOfflineStatus((s) => s.online);
  const [attempt, retry] = useReducer((count: number) => count + 1, 0);
  return <Tiles key={`${attempt} ${online}`} online={online} retry={retry} />;
}

/** Water without marks must not look like water whose marks are missing. */
function Tiles({ online, retry }: { online: boolean; retry: () => void }) {
  const t = useText();
  useZoomNote(t(texts.layer), useZoom() < SEAMARKS_FROM_ZOOM);
  const [missing, setMissing] = useState<readonly HTMLElement[]>([]);
  const handlers = useMemo(
    (): LeafletEventHandlerFnMap => ({
      tileerror: ({ tile }) => setMissing((tiles) => [...tiles, tile]),
      tileunload: ({ tile }: TileEvent) =>
        setMissing((tiles) => (tiles.includes(tile) ? tiles.filter((other) => other !== tile) : tiles)),
    }),
    [],
  );
  // Most tiles don't exist. A page can't tell them from those that fail; the host can.
  const isKnown = comesThroughHost('seamarkTiles') || service('seamarkTiles').fromPage || !online;
  const lacks = isKnown && missing.length > 0;
  useReportState(
    useMemo(() => (lacks ? { phase: 'failed', reason: t(texts.missing) } : null), [lacks, t]),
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
