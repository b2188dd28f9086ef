import { useMemo } from 'react';
import { type Box, boxContains, haversineNm, type LatLng } from '../../../common/sphere';
import { DAY_MS } from '../../../common/utcTime';
import type { Current } from '../../weather/passage/weatherGrid';
import { BREST, streamOfTide, type TidalStreamAtlasPoint } from './atlas';
import { SHOM_TIDAL_STATIONS, streamAt, tideStrengthAt } from './shomCurrentService';
import { hasStreamService } from './streamsAlongWays';
import { nearestPrediction } from './tidalStation';
import { useAtlas } from './useAtlas';
import { useHighWaters } from './useHighWaters';
import { useTidalSeries } from './useTidalSeries';

export interface StationStream extends LatLng {
  name: string;
  current: Current;
}

interface StationStreams {
  streams: readonly StationStream[];
  /** There are more, which only a larger scale shows. */
  hasMoreCloseIn: boolean;
  /** There are some of which nobody can say what they do: high water isn't known there, or their table isn't. */
  hasUnknown: boolean;
}

/** Farther out hundreds of places would be in view, whose tides cost time. */
const ATLAS_MIN_ZOOM = 10;
const NONE: readonly TidalStreamAtlasPoint[] = [];
/** Springs don't come to all coasts on the same day: the strongest tide around it counts. */
const SPRINGS_APART_MS = 1.5 * DAY_MS;

/** The atlas and the service have the same station at places that differ by so much. */
const SAME_NM = 0.5;

/**
 * What the tidal streams in view do at a moment: those of French channels, and close in what a service predicts and
 * the atlas tells.
 */
export function useStationStreams(view: Box & { zoom: number }, at: number): StationStreams {
  const { points, state } = useAtlas();
  const inView = useMemo(
    () => points.filter(({ ref, lat, lng }) => ref !== BREST && boxContains(view, lat, lng)),
    [points, view],
  );
  const isFar = view.zoom < ATLAS_MIN_ZOOM;
  const middle = { lat: (view.south + view.north) / 2, lng: (view.west + view.east) / 2 };
  const { series, answer } = useTidalSeries(!isFar && hasStreamService(middle) ? view : null, at);
  const predicted = useMemo(
    () =>
      series.flatMap((one): StationStream[] => {
        const stream = nearestPrediction(one, at);
        const isBuiltIn = SHOM_TIDAL_STATIONS.some(({ id }) => id === one.station.id);
        if (!stream || isBuiltIn) return [];
        return [{ ...one.station, current: { velocity: stream.speed, direction: stream.direction } }];
      }),
    [series, at],
  );
  const others = useMemo(
    () =>
      (isFar ? NONE : inView).filter(
        ({ lat, lng }) => !predicted.some((one) => haversineNm(lat, lng, one.lat, one.lng) < SAME_NM),
      ),
    [isFar, inView, predicted],
  );
  const { hourAt, isLoading } = useHighWaters(others, at);
  return useMemo(() => {
    const french = SHOM_TIDAL_STATIONS.filter(({ lat, lng }) => boxContains(view, lat, lng)).map((site) => {
      const { speed, direction } = streamAt(site, at);
      return { lat: site.lat, lng: site.lng, name: site.name, current: { velocity: speed, direction } };
    });
    const strength = Math.max(
      ...[-SPRINGS_APART_MS, 0, SPRINGS_APART_MS].map((apart) => tideStrengthAt(at + apart)),
    );
    const ofAtlas = others.flatMap((point): StationStream[] => {
      const hour = hourAt(point.ref);
      const current = hour === null ? null : streamOfTide(point, hour, strength);
      return current ? [{ lat: point.lat, lng: point.lng, name: point.name, current }] : [];
    });
    return {
      streams: [...french, ...predicted, ...ofAtlas],
      hasMoreCloseIn: isFar && inView.length > 0,
      hasUnknown:
        state.phase === 'failed' ||
        answer.phase === 'failed' ||
        series.some(({ hasFailed }) => hasFailed) ||
        (!isLoading && answer.phase !== 'loading' && ofAtlas.length < others.length),
    };
  }, [view, at, predicted, others, hourAt, isLoading, isFar, inView, state, answer, series]);
}
