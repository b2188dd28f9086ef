import { useMemo } from 'react';
import * as v from 'valibot';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import { useNow } from '../../core/kit/useNow';
import { desktopBridge } from '../../core/net/desktopBridge';
import { useAnswer } from '../../core/net/useAnswer';
import { useChartPlace } from '../../core/session/useChartPlace';
import { isSunUp } from '../../geo/time/sun';
import { lastTimes, RadarIndex, timeDimension } from './frameTimes';
import { layersOf, type SatLayer } from './imageryLayers';
import type { FrameTime } from './useImagery';

const DAYS = 8;
const MAX_FRAMES = 24;
/** Maximum number of times read from the end of a service's list: enough for a day of images every ten minutes. */
const MAX_TIMES = 200;
/** The newest image, for services without a list of times. */
const UNTIMED: readonly FrameTime[] = [null];

const RADAR_PATH = layersOf('rainviewer')[0]?.path ?? '';

interface Frames {
  /** Oldest first. */
  frames: readonly FrameTime[];
  state: 'loading' | 'ready' | 'nothing' | 'night' | 'failed';
  radar?: RadarIndex;
}

/**
 * The available frames of a kind of image, kept up to date. There are three kinds of source: RainViewer has an index of its radar
 * images, NASA has one image a day (no `wmsLayer`), and web map services list their times in their capabilities.
 */
export function useFrames(layer: SatLayer): Frames {
  const isRadar = layer.provider === 'rainviewer';
  const index = useAnswer('rainviewer', isRadar ? RADAR_PATH : null, RadarIndex);
  // Only the host can read these services' times: they don't allow requests by pages.
  const isListed = layer.wmsLayer !== undefined && desktopBridge() !== null;
  const capabilities = useAnswer(
    layer.wmsLayer === undefined ? 'nowcoast' : layer.service, // without a `wmsLayer` nothing is requested, so any name will do
    isListed ? `${layer.path}?SERVICE=WMS&VERSION=1.3.0&REQUEST=GetCapabilities` : null,
    v.string(),
  );
  // Memoized apart, because parsing takes long.
  const times = useMemo(() => {
    const text = capabilities?.phase === 'ready' ? capabilities.value : '';
    return lastTimes(timeDimension(text, layer.wmsLayer ?? '') ?? '', MAX_TIMES);
  }, [capabilities, layer]);
  const today = useNow(DAY_MS);
  const hour = useNow(HOUR_MS);
  // Rounded, so that daylight isn't computed again at each small pan.
  const lat = useChartPlace((s) => Math.round(s.center.lat));
  const lng = useChartPlace((s) => Math.round(s.center.lng));
  return useMemo((): Frames => {
    if (isRadar) {
      if (index?.phase !== 'ready') return { frames: [], state: index?.phase ?? 'loading' };
      const radar = index.value ?? undefined;
      return { frames: [...(radar?.paths.keys() ?? [])], state: 'ready', radar };
    }
    if (layer.wmsLayer === undefined) {
      return {
        frames: Array.from({ length: DAYS }, (_, i) => today - (DAYS - 1 - i) * DAY_MS),
        state: 'ready',
      };
    }
    if (capabilities?.phase === 'loading') return { frames: [], state: 'loading' };
    const hasLight = (time: number) => !layer.dayOnly || isSunUp(lat, lng, time);
    if (times.length === 0)
      return hasLight(hour) ? { frames: UNTIMED, state: 'ready' } : { frames: [], state: 'night' };
    // At night the images of the last daylight are shown.
    const timesWithLight = times.filter(hasLight);
    return {
      frames: timesWithLight.slice(-MAX_FRAMES),
      state: timesWithLight.length > 0 ? 'ready' : 'night',
    };
  }, [isRadar, index, layer, capabilities, times, today, hour, lat, lng]);
}
