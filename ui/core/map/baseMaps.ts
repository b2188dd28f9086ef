import type { ServiceId } from '../../../common/services';

/** No chart can be looked at closer. */
export const CLOSEST_ZOOM = 19;
/** Where OpenSeaMap's marks begin to show. */
export const SEAMARKS_FROM_ZOOM = 9;

export const MAP_STYLES = ['dark', 'ocean', 'osm', 'shom'] as const;
export type MapStyle = (typeof MAP_STYLES)[number];

interface BaseMap {
  service: ServiceId;
  /** The closest tiles that the provider has; closer in, they are enlarged. */
  maxZoom: number;
  /** Short markup for the chart's corner. */
  attribution: string;
  /** A light chart needs the dark palette of the colour scales. */
  light: boolean;
}

const OSM = '<a href="https://www.openstreetmap.org/copyright">OpenStreetMap</a>';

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
    attribution: `&copy; ${OSM} contributors`,
    light: true,
  },
};

/** Without a key, the French charts fall back to the ocean map. */
export function baseMapFor(style: MapStyle): BaseMap {
  return BASE_MAPS[style === 'shom' ? 'ocean' : style];
}

export const SHOM_ATTRIBUTION = '&copy; <a href="https://data.shom.fr">SHOM</a> — Cartes marines françaises';
