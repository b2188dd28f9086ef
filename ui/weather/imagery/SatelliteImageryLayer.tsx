import { type GridLayer, type LayerGroup, TileLayer, type WMSOptions } from 'leaflet';
import { useCallback, useEffect, useMemo, useRef } from 'react';
import { utcDate } from '../../../common/utcTime';
import { useText } from '../../core/i18n/texts';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import { useReportState } from '../../core/net/reportState';
import { service } from '../../core/net/services';
import { FrameStack } from './FrameStack';
import type { RadarIndex } from './frameTimes';
import type { SatLayer } from './imageryLayers';
import { pictures as texts } from './imageryTexts';
import { RadarTiles } from './RadarTiles';
import { useFrames } from './useFrames';
import { type FrameTime, playOn, refreshImagery, shownFrame, useImagery } from './useImagery';

/** Refresh interval of pictures without a time of their own, or that are still being filled. */
const REFRESH_MS = 15 * 60_000;
const PLAY_MS = 800;
/** Days follow one another more slowly than minutes. */
const PLAY_DAYS_MS = 2000;
/** Above the base map, below everything that is drawn. */
const Z_INDEX = 401;
const BLANK = 'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7';

/** Satellite and radar pictures, as they were taken. */
export function SatelliteImageryLayer() {
  const layer = useImagery((s) => s.layer);
  return <Pictures key={layer.id} layer={layer} />;
}

function Pictures({ layer }: { layer: SatLayer }) {
  const t = useText();
  const { frames, state, radar } = useFrames(layer);
  const shown = useImagery(shownFrame);
  const opacity = useImagery((s) => s.opacity);
  const refreshes = useImagery((s) => s.refreshes);
  const isPlaying = useImagery((s) => s.isPlaying);
  const pictureState = useImagery((s) => s.state);
  const stack = useRef<FrameStack>(null);
  const newestRadar = useRef(radar);
  newestRadar.current = radar;

  const open = useCallback(
    (group: LayerGroup) => {
      const create = (frame: FrameTime, isShown: () => boolean) =>
        pictureLayer(layer, frame, isShown, newestRadar.current, useImagery.getState().refreshes);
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
    stack.current?.have(frames);
  }, [frames, state]);
  useEffect(() => stack.current?.show(shown, opacity), [shown, opacity]);
  useEffect(() => stack.current?.play(isPlaying), [isPlaying]);
  const changing = useMemo(
    () => (layer.wmsLayer || radar ? [null] : frames.slice(-1)),
    [layer, radar, frames],
  );
  const done = useRef(refreshes);
  useEffect(() => {
    if (done.current === refreshes) return;
    done.current = refreshes;
    stack.current?.refresh(changing.filter((frame) => frames.includes(frame)));
  }, [refreshes, changing, frames]);

  useEffect(() => {
    const timer = setInterval(refreshImagery, REFRESH_MS);
    return () => {
      clearInterval(timer);
      useImagery.setState({ isPlaying: false, frames: [], loaded: new Set(), state: 'loading' });
    };
  }, []);
  const isDaily = layer.provider === 'nasa';
  useEffect(() => {
    if (!isPlaying) return;
    const timer = setInterval(playOn, isDaily ? PLAY_DAYS_MS : PLAY_MS);
    return () => clearInterval(timer);
  }, [isPlaying, isDaily]);

  const lack = pictureState === 'incomplete' ? texts.incomplete : state === 'night' ? texts.night : null;
  useReportState(
    useMemo(() => (lack ? { phase: 'failed', reason: t(lack) } : null), [lack, t]),
    refreshImagery,
  );
  return null;
}

/**
 * The tiles of one picture. A time has one picture for good, so the browser keeps it; what changes is asked for under
 * another address each time.
 */
function pictureLayer(
  { service: id, path, wmsLayer, minZoom, maxNativeZoom, attribution }: SatLayer,
  frame: FrameTime,
  isShown: () => boolean,
  radar: RadarIndex | undefined,
  refreshes: number,
): GridLayer {
  const look = { attribution, minZoom, maxNativeZoom, zIndex: Z_INDEX, errorTileUrl: BLANK };
  const framePath = frame !== null && radar?.paths.get(frame);
  if (radar && framePath) return new RadarTiles(radar.host, framePath, isShown, look);
  const address = service(id).url + path;
  if (wmsLayer === undefined) {
    const isToday = utcDate(frame ?? 0) === utcDate(Date.now());
    const day = address.replace('{date}', utcDate(frame ?? 0));
    return new TileLayer(isToday ? `${day}?again=${refreshes}` : day, look);
  }
  const options: WMSOptions & { time?: string; again?: number } = {
    ...look,
    layers: wmsLayer,
    format: 'image/png',
    transparent: true,
    version: '1.3.0',
    ...(frame === null ? { again: refreshes } : { time: new Date(frame).toISOString() }),
  };
  return new TileLayer.WMS(address, options);
}
