import { useCallback, useMemo } from 'react';
import { type Box, boxContains, haversineNm, type LatLng } from '../../../common/sphere';
import { DAY_MS } from '../../../common/utcTime';
import type { Current } from '../../weather/passage/weatherGrid';
import { BREST, streamOfTide, type TidalStreamAtlasPoint } from './atlas';
import { SHOM_TIDAL_STATIONS, streamAt, tideStrengthAt } from './shomCurrentService';
import { hasStreamService } from './streamsAlongWays';
import { nearestPrediction } from './tidalStation';
import { useHighWaters } from './useHighWaters';
import { useTidalSeries } from './useTidalSeries';
import { useTidalStreamAtlas } from './useTidalStreamAtlas';

export interface StationStream extends LatLng {
  name: string;
  current: Current;
}

interface StationStreams {
  streams: readonly StationStream[];
  /** The same at another time of that UTC day. */
  streamsAt: (timeMs: number) => readonly StationStream[];
  /** More streams appear after zooming in. */
  hasMoreCloseIn: boolean;
  /** Some stations in view have no value: a request failed, or high water at their port is unknown. */
  hasUnknown: boolean;
}

/**
 * Minimum zoom for streams of the tidal stream atlas: at lower ones hundreds of places would be in view, and each needs
 * a tide prediction.
 */
const ATLAS_MIN_ZOOM = 10;
const NONE: readonly TidalStreamAtlasPoint[] = [];
/**
 * The streams of the atlas are scaled by the range of the tide at Brest. Springs on other coasts can come earlier or later by
 * this time, so the largest range at Brest within it is used.
 */
const SPRINGS_APART_MS = 1.5 * DAY_MS;

/** A place of the atlas and a station of the service count as the same one within this distance. */
const SAME_NM = 0.5;

/**
 * All tidal streams in view at `timeMs`: the built-in ones of French straits and estuaries, and from `ATLAS_MIN_ZOOM`
 * on also those that a service predicts or the atlas has.
 */
export function useStationStreams(view: Box & { zoom: number }, timeMs: number): StationStreams {
  const { points, state } = useTidalStreamAtlas();
  // Without the points that refer to Brest: those are the built-in French ones, which `frenchStreams` has.
  const inView = useMemo(
    () => points.filter(({ ref, lat, lng }) => ref !== BREST && boxContains(view, lat, lng)),
    [points, view],
  );
  const isFar = view.zoom < ATLAS_MIN_ZOOM;
  const middle = { lat: (view.south + view.north) / 2, lng: (view.west + view.east) / 2 };
  const { series, answer } = useTidalSeries(!isFar && hasStreamService(middle) ? view : null, timeMs);
  const predictedAt = useCallback(
    (atMs: number) =>
      series.flatMap((stationSeries): StationStream[] => {
        const stream = nearestPrediction(stationSeries, atMs);
        const isBuiltIn = SHOM_TIDAL_STATIONS.some(({ id }) => id === stationSeries.station.id);
        if (!stream || isBuiltIn) return [];
        return [
          { ...stationSeries.station, current: { velocity: stream.speed, direction: stream.direction } },
        ];
      }),
    [series],
  );
  const predicted = useMemo(() => predictedAt(timeMs), [predictedAt, timeMs]);
  const atlasPoints = useMemo(
    () =>
      (isFar ? NONE : inView).filter(
        ({ lat, lng }) =>
          !predicted.some((station) => haversineNm(lat, lng, station.lat, station.lng) < SAME_NM),
      ),
    [isFar, inView, predicted],
  );
  const { hourAt, isLoading } = useHighWaters(atlasPoints, timeMs);
  const atlasStreamsAt = useCallback(
    (atMs: number) => {
      const strength = Math.max(
        ...[-SPRINGS_APART_MS, 0, SPRINGS_APART_MS].map((apart) => tideStrengthAt(atMs + apart)),
      );
      return atlasPoints.flatMap((point): StationStream[] => {
        const hour = hourAt(point.ref, atMs);
        const current = hour === null ? null : streamOfTide(point, hour, strength);
        return current ? [{ lat: point.lat, lng: point.lng, name: point.name, current }] : [];
      });
    },
    [atlasPoints, hourAt],
  );
  return useMemo(() => {
    const frenchSites = SHOM_TIDAL_STATIONS.filter(({ lat, lng }) => boxContains(view, lat, lng));
    const streamsAt = (atMs: number) => [
      ...frenchSites.map((site) => {
        const { speed, direction } = streamAt(site, atMs);
        return { lat: site.lat, lng: site.lng, name: site.name, current: { velocity: speed, direction } };
      }),
      ...predictedAt(atMs),
      ...atlasStreamsAt(atMs),
    ];
    return {
      streams: streamsAt(timeMs),
      streamsAt,
      hasMoreCloseIn: isFar && inView.length > 0,
      hasUnknown:
        state.phase === 'failed' ||
        answer.phase === 'failed' ||
        series.some(({ hasFailed }) => hasFailed) ||
        (!isLoading && answer.phase !== 'loading' && atlasStreamsAt(timeMs).length < atlasPoints.length),
    };
  }, [
    view,
    timeMs,
    predictedAt,
    atlasStreamsAt,
    atlasPoints,
    isLoading,
    isFar,
    inView,
    state,
    answer,
    series,
  ]);
}
