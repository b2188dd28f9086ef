import { type GridLayer, type LayerGroup, TileLayer, type WMSOptions } from 'leaflet';
import { useCallback, useEffect, useMemo, useRef } from 'react';
import { utcDate } from '../../../common/utcTime';
import { useText } from '../../core/i18n/texts';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import { useReportState } from '../../core/net/reportState';
import { service } from '../../core/net/services';
import { subscribeOnlineStatus } from '../../core/net/useOfflineStatus';
import { FrameStack } from './FrameStack';
import type { RadarIndex } from './frameTimes';
import type { SatLayer } from './imageryLayers';
import { imageryTexts as texts } from './imageryTexts';
import { RadarTiles } from './RadarTiles';
import { useFrames } from './useFrames';
import { type FrameTime, refreshImagery, showNextFrame, shownFrame, useImagery } from './useImagery';

/** Refresh interval of images that change: the newest of a service without times, and today's, which is still incomplete. */
const REFRESH_MS = 15 * 60_000;
const PLAY_MS = 800;
/** Daily images differ more from each other, so they are played more slowly. */
const PLAY_DAYS_MS = 2000;
/** Above all other tiles, such as those of the base map and of charts. */
const Z_INDEX = 401;
/** A transparent pixel, shown in place of tiles that fail to load. */
const BLANK = 'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7';

/** Layer with satellite or radar images. */
export function SatelliteImageryLayer() {
  const layer = useImagery((s) => s.layer);
  return <ImageryTiles key={layer.id} layer={layer} />;
}

function ImageryTiles({ layer }: { layer: SatLayer }) {
  const t = useText();
  const { frames, state, radar } = useFrames(layer);
  const visibleFrame = useImagery(shownFrame);
  const opacity = useImagery((s) => s.opacity);
  const refreshes = useImagery((s) => s.refreshes);
  const isPlaying = useImagery((s) => s.isPlaying);
  const tileState = useImagery((s) => s.state);
  const stack = useRef<FrameStack>(null);
  const newestRadar = useRef(radar);
  newestRadar.current = radar;

  const open = useCallback(
    (group: LayerGroup) => {
      const create = (frame: FrameTime, isShown: () => boolean) =>
        frameLayer(layer, frame, isShown, newestRadar.current, useImagery.getState().refreshes);
      stack.current = new FrameStack(group, create, ({ loaded, incomplete }) =>
        useImagery.setState((now) => ({
          loaded,
          ...(now.frames.length > 0 && {
            state: incomplete.has(shownFrame(now) as FrameTime) ? 'incomplete' : 'ready',
          }),
        })),
      );
    },
    [layer],
  );
  useLayerGroup(open);

  useEffect(() => {
    useImagery.setState({ frames, state });
    stack.current?.setFrames(frames);
  }, [frames, state]);
  useEffect(() => stack.current?.show(visibleFrame, opacity), [visibleFrame, opacity]);
  useEffect(() => stack.current?.play(isPlaying), [isPlaying]);
  // Null is the newest image of a service without times. Of daily images only the last one, today's, still changes.
  const changingFrames = useMemo(
    () => (layer.wmsLayer || radar ? [null] : frames.slice(-1)),
    [layer, radar, frames],
  );
  const handledRefreshes = useRef(refreshes);
  useEffect(() => {
    if (handledRefreshes.current === refreshes) return;
    handledRefreshes.current = refreshes;
    stack.current?.refresh(changingFrames.filter((frame) => frames.includes(frame)));
  }, [refreshes, changingFrames, frames]);

  useEffect(() => {
    const timer = setInterval(refreshImagery, REFRESH_MS);
    const unsubscribe = subscribeOnlineStatus((isOnline) => isOnline && refreshImagery());
    return () => {
      clearInterval(timer);
      unsubscribe();
      useImagery.setState({ isPlaying: false, frames: [], loaded: new Set(), state: 'loading' });
    };
  }, []);
  const isDaily = layer.provider === 'nasa';
  useEffect(() => {
    if (!isPlaying) return;
    const timer = setInterval(showNextFrame, isDaily ? PLAY_DAYS_MS : PLAY_MS);
    return () => clearInterval(timer);
  }, [isPlaying, isDaily]);

  const problem = tileState === 'incomplete' ? texts.incomplete : state === 'night' ? texts.night : null;
  useReportState(
    useMemo(() => (problem ? { phase: 'failed', reason: t(problem) } : null), [problem, t]),
    refreshImagery,
  );
  return null;
}

/**
 * Creates the tile layer of one frame. The browser caches its tiles. For a frame that still changes the address contains the
 * number of refreshes, so that new tiles are loaded.
 */
function frameLayer(
  { service: id, path, wmsLayer, minZoom, maxNativeZoom, attribution }: SatLayer,
  frame: FrameTime,
  isShown: () => boolean,
  radar: RadarIndex | undefined,
  refreshes: number,
): GridLayer {
  const tileOptions = { attribution, minZoom, maxNativeZoom, zIndex: Z_INDEX, errorTileUrl: BLANK };
  const framePath = frame !== null && radar?.paths.get(frame);
  if (radar && framePath) return new RadarTiles(radar.host, framePath, isShown, tileOptions);
  const address = service(id).url + path;
  if (wmsLayer === undefined) {
    const isToday = utcDate(frame ?? 0) === utcDate(Date.now());
    const day = address.replace('{date}', utcDate(frame ?? 0));
    return new TileLayer(isToday ? `${day}?again=${refreshes}` : day, tileOptions);
  }
  const options: WMSOptions & { time?: string; again?: number } = {
    ...tileOptions,
    layers: wmsLayer,
    format: 'image/png',
    transparent: true,
    version: '1.3.0',
    ...(frame === null ? { again: refreshes } : { time: new Date(frame).toISOString() }),
  };
  return new TileLayer.WMS(address, options);
}
