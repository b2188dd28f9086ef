import { useMemo } from 'react';
import { type Box, boxContains, type LatLng } from '../../../common/sphere';
import type { Current } from '../../weather/passage/weatherGrid';
import { BREST, HIGH_WATER_COLUMN, type TidalStreamAtlasPoint } from './atlas';
import { SHOM_TIDAL_STATIONS, streamAt } from './shomCurrentService';
import { useAtlas } from './useAtlas';
import { useHighWaters } from './useHighWaters';

export interface StationStream extends LatLng {
  name: string;
  current: Current;
}

/** Farther out hundreds of places would be in view, whose tides cost time. */
const ATLAS_MIN_ZOOM = 10;
const NONE: readonly TidalStreamAtlasPoint[] = [];

/**
 * What the tidal streams in view do at a moment: those of French channels, and close in those of the atlas, which are for
 * mean springs. Where the tide isn't known there is none.
 */
export function useStationStreams(view: Box & { zoom: number }, at: number): readonly StationStream[] {
  const { points } = useAtlas();
  const others = useMemo(
    () =>
      view.zoom < ATLAS_MIN_ZOOM
        ? NONE
        : points.filter(({ ref, lat, lng }) => ref !== BREST && boxContains(view, lat, lng)),
    [points, view],
  );
  const { hourAt } = useHighWaters(others, at);
  return useMemo(() => {
    const french = SHOM_TIDAL_STATIONS.filter(({ lat, lng }) => boxContains(view, lat, lng)).map((site) => {
      const { speed, direction } = streamAt(site, at);
      return { lat: site.lat, lng: site.lng, name: site.name, current: { velocity: speed, direction } };
    });
    const ofAtlas = others.flatMap(({ lat, lng, name, ref, ve }): StationStream[] => {
      const hour = hourAt(ref);
      const [velocity, direction] = (hour !== null && ve[hour + HIGH_WATER_COLUMN]) || [];
      return velocity === undefined || direction === undefined
        ? []
        : [{ lat, lng, name, current: { velocity, direction } }];
    });
    return [...french, ...ofAtlas];
  }, [view, at, others, hourAt]);
}
