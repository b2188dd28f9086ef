import type { ServiceId } from '../../../common/services';

/** The chart's largest zoom. */
export const CLOSEST_ZOOM = 19;
/** The zoom from which OpenSeaMap has sea marks. */
export const SEAMARKS_FROM_ZOOM = 9;

export const MAP_STYLES = ['dark', 'ocean', 'osm', 'shom'] as const;
export type MapStyle = (typeof MAP_STYLES)[number];

interface BaseMap {
  service: ServiceId;
  /** The provider's largest zoom. Beyond it, its tiles are enlarged. */
  maxZoom: number;
  /** HTML for the chart's corner. */
  attribution: string;
  /** Whether the map is bright, so that what is drawn on it needs dark colours. */
  light: boolean;
}

const OSM = '<a href="https://www.openstreetmap.org/copyright">OpenStreetMap</a>';
/** The chart shows a credit that several layers have only once. */
export const OSM_ATTRIBUTION = `&copy; ${OSM} contributors`;

export const BASE_MAPS: Record<Exclude<MapStyle, 'shom'>, BaseMap> = {
  dark: {
    service: 'cartoTiles',
    maxZoom: 19,
    attribution: `&copy; ${OSM} &copy; <a href="https://carto.com/attributions">CARTO</a>`,
    light: false,
  },
  ocean: {
    service: 'oceanTiles',
    maxZoom: 13,
    attribution:
      'Tiles &copy; Esri — Sources: GEBCO, NOAA, CHS, OSU, UNH, CSUMB, National Geographic, DeLorme, NAVTEQ, and Esri',
    light: true,
  },
  osm: {
    service: 'osmTiles',
    maxZoom: 19,
    attribution: OSM_ATTRIBUTION,
    light: true,
  },
};

/**
 * The base map for a style. For the French charts (SHOM), which aren't in `BASE_MAPS`, it is the ocean map: the chart shows that in
 * their place while the user has no key for them.
 */
export function baseMapFor(style: MapStyle): BaseMap {
  return BASE_MAPS[style === 'shom' ? 'ocean' : style];
}

export const SHOM_ATTRIBUTION = '&copy; <a href="https://data.shom.fr">SHOM</a> — Cartes marines françaises';
