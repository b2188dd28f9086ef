/*
 * Describes each kind of image as plain data: where its tiles come from, at which zooms, and whom
 * to credit. The panel builds its tabs and chips from this list, and the tile layer builds its
 * addresses from the same entries. Small builder functions fill in what the kinds of one provider
 * share. Whether `wmsLayer` is set decides between a web map service and plain tiles.
 */
import type { ServiceId } from '../../../common/services';
import type { Text } from '../../core/i18n/texts';
import { weatherNames } from '../../core/i18n/weatherNames';
import { imageryTexts } from './imageryTexts';
import { imagery as texts } from './texts';

/**
 * The panel shows its tabs in this order. `as const` keeps the ids as literal types, from which
 * `SatProvider` is derived.
 */
export const SAT_PROVIDERS = [
  { id: 'rainviewer', name: 'RainViewer' },
  { id: 'nasa', name: 'NASA' },
  { id: 'noaa', name: 'NOAA' },
  { id: 'eumetsat', name: 'EUMETSAT' },
] as const;
export type SatProvider = (typeof SAT_PROVIDERS)[number]['id'];

/** A kind of satellite or radar image from one provider. */
export interface SatLayer {
  /**
   * Must be unique: it is the React key of the tile component, so another id discards all loaded
   * frames and starts afresh.
   */
  id: string;
  /**
   * Also decides behaviour: "nasa" means one image a day, which is played more slowly and named by
   * its day.
   */
  provider: SatProvider;
  label: Text;
  service: ServiceId;
  /** Appended to the service's address. For daily tiles it contains {date}. */
  path: string;
  /** Layer name in a web map service; absent for plain tiles. */
  wmsLayer?: string;
  /**
   * Below this zoom the tile layer shows nothing, and choosing the kind in the panel zooms the
   * chart in.
   */
  minZoom?: number;
  /** At higher zooms its tiles are enlarged. */
  maxNativeZoom?: number;
  /** Needs daylight. */
  dayOnly?: boolean;
  /**
   * Leaflet inserts it as HTML, so it may contain a link.
   */
  attribution: string;
}

const link = (address: string, name: string) =>
  `&copy; <a href="${address}" target="_blank" rel="noreferrer">${name}</a>`;

/**
 * `{date}` is filled in for each frame, and Leaflet fills in `{z}`, `{y}` and `{x}`. The level
 * goes into both the path and `maxNativeZoom`, so that no tiles are requested beyond it: with
 * level 7, zoom 9 enlarges tiles of zoom 7.
 */
const daily = (id: string, label: Text, product: string, level: number, type: 'jpeg' | 'png'): SatLayer => ({
  id,
  provider: 'nasa',
  label,
  service: 'gibs',
  path: `/${product}/default/{date}/GoogleMapsCompatible_Level${level}/{z}/{y}/{x}.${type}`,
  maxNativeZoom: level,
  attribution: 'NASA EOSDIS GIBS',
});

/**
 * The path differs between kinds because the service has a separate address for each group of
 * layers.
 */
const noaa = (id: string, label: Text, path: string, wmsLayer: string): SatLayer => ({
  id,
  provider: 'noaa',
  label,
  path,
  wmsLayer,
  service: 'nowcoast',
  attribution: 'NOAA NowCOAST',
});

/**
 * All these kinds share one path and differ only in the layer name.
 */
const eumetsat = (id: string, label: Text, wmsLayer: string, dayOnly = false): SatLayer => ({
  id,
  provider: 'eumetsat',
  label,
  wmsLayer,
  dayOnly,
  service: 'eumetview',
  path: '/wms',
  minZoom: 5,
  attribution: link('https://www.eumetsat.int', 'EUMETSAT'),
});

/** All kinds of satellite and radar images. */
export const SAT_LAYERS: readonly SatLayer[] = [
  {
    id: 'rainviewer-radar',
    provider: 'rainviewer',
    label: texts.layer,
    service: 'rainviewer',
    path: '/public/weather-maps.json',
    maxNativeZoom: 7,
    attribution: link('https://www.rainviewer.com', 'RainViewer'),
  },
  daily(
    'nasa-viirs-truecolor',
    imageryTexts.viirsTrueColor,
    'VIIRS_SNPP_CorrectedReflectance_TrueColor',
    9,
    'jpeg',
  ),
  daily('nasa-sst', imageryTexts.sst, 'GHRSST_L4_MUR_Sea_Surface_Temperature', 7, 'png'),
  daily('nasa-cloud', imageryTexts.cloud, 'MODIS_Terra_Cloud_Fraction_Day', 6, 'png'),
  noaa('noaa-sat-ir', imageryTexts.irGlobal, '/satellite/wms', 'global_longwave_imagery_mosaic'),
  {
    ...noaa('noaa-sat-vis', imageryTexts.visible, '/satellite/wms', 'global_visible_imagery_mosaic'),
    dayOnly: true,
  },
  noaa(
    'noaa-radar',
    imageryTexts.radarUs,
    '/observations/weather_radar/ows',
    'conus_base_reflectivity_mosaic',
  ),
  noaa('noaa-sst', imageryTexts.sst, '/sea_surface_temperature/wms', 'global_sea_surface_temperature'),
  noaa('noaa-waves', weatherNames.waves, '/ndfd_wave/wms', 'conus_significant_wave_height'),
  eumetsat('eumetsat-ir', imageryTexts.ir, 'msg_fes:ir108'),
  eumetsat('eumetsat-vis', imageryTexts.visible, 'msg_fes:vis006', true),
  eumetsat('eumetsat-wv', imageryTexts.waterVapour, 'msg_fes:wv062'),
  eumetsat('eumetsat-natural', imageryTexts.natural, 'msg_fes:rgb_naturalenhncd', true),
  eumetsat('eumetsat-airmass', imageryTexts.airmass, 'msg_fes:rgb_airmass'),
];

/**
 * Keeps the order of the list. The first entry is what a provider's tab selects, so every provider
 * needs at least one.
 */
export const layersOf = (provider: SatProvider) => SAT_LAYERS.filter((layer) => layer.provider === provider);
