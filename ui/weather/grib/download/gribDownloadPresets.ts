/*
 * Holds the list of forecasts a sailor can download and estimates the size of each before it
 * starts. A preset's `source` decides which other properties it has and which of three estimates
 * applies. GFS is counted by cells of the box, Open Data by global fields, and HRES by the points
 * that Open-Meteo would be asked for. The estimates are computed without a request, from constants
 * that must be kept in step with what the downloads really fetch.
 */
import type { Box } from '../../../../common/sphere';
import { defineTexts, type Text } from '../../../core/i18n/texts';
import { describeOpenMeteoGrid } from './fetchOpenMeteoGrib';

/**
 * The tables of fields are records over these names, so a new group doesn't compile until each
 * table has an entry for it.
 */
export type GribFieldGroup = 'wind' | 'pressure' | 'gust' | 'waves';
export type GfsModel = 'gfs_0p25' | 'gfs_1p00';
export type EcmwfModel = 'ifs' | 'aifs';

/**
 * A forecast to choose from the list of downloads. Hours are counted from the model run. For "ecmwf-hres" only the last hour has
 * an effect.
 */
export type GribDownloadPreset = {
  id: string;
  label: Text;
  /**
   * Must ascend, since the last entry is read as the end of the forecast. For the IFS, an end
   * beyond 90 also limits the download to the runs of 00 and 12 UTC.
   */
  hours: readonly number[];
  params: readonly GribFieldGroup[];
} & (
  | { source: 'gfs'; model: GfsModel }
  | { source: 'ecmwf-opendata'; ecmwfModel: EcmwfModel }
  | { source: 'ecmwf-hres' }
);

/**
 * English first, then French. Resolution and length are written out by hand, so a change of a
 * preset's hours or model needs a change here too.
 */
const presets = defineTexts({
  presetEcmwfOdCoastal: ['ECMWF native (0.25°, 3d)', 'ECMWF natif (0,25°, 3 j)'],
  presetEcmwfOdOffshore: ['ECMWF native (0.25°, 5d)', 'ECMWF natif (0,25°, 5 j)'],
  presetEcmwfOdPassage: ['ECMWF native (0.25°, 7d)', 'ECMWF natif (0,25°, 7 j)'],
  presetAifsOdOffshore: ['AIFS · AI (0.25°, 5d)', 'AIFS · IA (0,25°, 5 j)'],
  presetAifsOdPassage: ['AIFS · AI (0.25°, 15d)', 'AIFS · IA (0,25°, 15 j)'],
  presetEcmwfQuick: ['ECMWF Quick (0.25°, 3d)', 'ECMWF rapide (0,25°, 3 j)'],
  presetEcmwfStandard: ['ECMWF Standard (0.25°, 5d)', 'ECMWF standard (0,25°, 5 j)'],
  presetEcmwfExtended: ['ECMWF Extended (0.25°, 10d)', 'ECMWF étendu (0,25°, 10 j)'],
  presetQuick: ['GFS Quick (1°, 3d)', 'GFS rapide (1°, 3 j)'],
  presetStandard: ['GFS Standard (1°, 5d)', 'GFS standard (1°, 5 j)'],
  presetExtended: ['GFS Extended (1°, 10d)', 'GFS étendu (1°, 10 j)'],
  presetLongRange: [
    'GFS Long range (1°, 16d — synoptic only past D+7)',
    'GFS longue portée (1°, 16 j — tendance seulement après J+7)',
  ],
  presetHiRes: ['GFS Hi-Res (0.25°, 72h)', 'GFS haute résolution (0,25°, 72 h)'],
});

/**
 * Dense at the start, where steps are 3 hours, and 12 hours apart towards the end. These are 27
 * hours, and the size of a GFS download grows with each one.
 */
const TEN_DAYS = [
  0, 3, 6, 9, 12, 18, 24, 36, 48, 60, 72, 78, 84, 90, 96, 108, 120, 132, 144, 156, 168, 180, 192, 204, 216,
  228, 240,
];
/**
 * Continues in steps of 24 hours from 240 to 384, which makes 33 hours.
 */
const SIXTEEN_DAYS = [...TEN_DAYS, 264, 288, 312, 336, 360, 384];
/**
 * Used for GFS and HRES only: the Open Data download has no field names for waves, so the group
 * would add nothing there.
 */
const ALL_GROUPS: readonly GribFieldGroup[] = ['wind', 'pressure', 'gust', 'waves'];

/** The list of downloads, in the order of the panel. */
export const GRIB_DOWNLOAD_PRESETS: readonly GribDownloadPreset[] = [
  {
    id: 'ecmwf-od-coastal',
    label: presets.presetEcmwfOdCoastal,
    source: 'ecmwf-opendata',
    ecmwfModel: 'ifs',
    hours: [0, 6, 12, 18, 24, 36, 48, 72],
    params: ['wind', 'pressure'],
  },
  {
    id: 'ecmwf-od-offshore',
    label: presets.presetEcmwfOdOffshore,
    source: 'ecmwf-opendata',
    ecmwfModel: 'ifs',
    hours: [0, 6, 12, 24, 48, 72, 96, 120],
    params: ['wind', 'pressure', 'gust'],
  },
  {
    id: 'ecmwf-od-passage',
    label: presets.presetEcmwfOdPassage,
    source: 'ecmwf-opendata',
    ecmwfModel: 'ifs',
    hours: [0, 12, 24, 48, 72, 96, 120, 144, 168],
    params: ['wind', 'pressure'],
  },
  {
    id: 'aifs-od-offshore',
    label: presets.presetAifsOdOffshore,
    source: 'ecmwf-opendata',
    ecmwfModel: 'aifs',
    hours: [0, 6, 12, 24, 48, 72, 96, 120],
    params: ['wind', 'pressure'],
  },
  {
    id: 'aifs-od-passage',
    label: presets.presetAifsOdPassage,
    source: 'ecmwf-opendata',
    ecmwfModel: 'aifs',
    hours: [0, 12, 24, 48, 72, 96, 120, 144, 168, 216, 264, 312, 360],
    params: ['wind', 'pressure'],
  },
  {
    id: 'ecmwf-quick',
    label: presets.presetEcmwfQuick,
    source: 'ecmwf-hres',
    hours: [0, 3, 6, 9, 12, 18, 24, 36, 48, 60, 72],
    params: ['wind', 'pressure', 'waves'],
  },
  {
    id: 'ecmwf-standard',
    label: presets.presetEcmwfStandard,
    source: 'ecmwf-hres',
    hours: [0, 3, 6, 9, 12, 18, 24, 36, 48, 60, 72, 84, 96, 108, 120],
    params: ALL_GROUPS,
  },
  {
    id: 'ecmwf-extended',
    label: presets.presetEcmwfExtended,
    source: 'ecmwf-hres',
    hours: TEN_DAYS,
    params: ALL_GROUPS,
  },
  {
    id: 'quick',
    label: presets.presetQuick,
    source: 'gfs',
    model: 'gfs_1p00',
    hours: [0, 6, 12, 24, 48, 72],
    params: ['wind', 'pressure', 'waves'],
  },
  {
    id: 'standard',
    label: presets.presetStandard,
    source: 'gfs',
    model: 'gfs_1p00',
    hours: [0, 3, 6, 9, 12, 18, 24, 36, 48, 72, 96, 120],
    params: ALL_GROUPS,
  },
  {
    id: 'extended',
    label: presets.presetExtended,
    source: 'gfs',
    model: 'gfs_1p00',
    hours: TEN_DAYS,
    params: ALL_GROUPS,
  },
  {
    id: 'longrange',
    label: presets.presetLongRange,
    source: 'gfs',
    model: 'gfs_1p00',
    hours: SIXTEEN_DAYS,
    params: ALL_GROUPS,
  },
  {
    id: 'hires',
    label: presets.presetHiRes,
    source: 'gfs',
    model: 'gfs_0p25',
    hours: [0, 3, 6, 9, 12, 18, 24, 36, 48, 72],
    params: ALL_GROUPS,
  },
];

/** Estimate of a download, shown before it is started. */
export interface GribDownloadSummary {
  modelLabel: string;
  /**
   * What is counted depends on the source: files for GFS, single fields for Open Data, requests
   * for HRES.
   */
  files: number;
  /** In degrees, with the sign: "0.25°". */
  resolution: string;
  /**
   * A rough figure, not a limit: no download is stopped by it.
   */
  estimatedKb: number;
  maxForecastHour: number;
}

/** Number of fields in each group, at NOAA and at ECMWF. */
const GFS_FIELDS: Record<GribFieldGroup, number> = { wind: 2, pressure: 1, gust: 1, waves: 9 };
/**
 * Gusts count once although the download knows two names for them, since an hour has one or the
 * other. Waves are 0 to match the empty list of names there.
 */
const ECMWF_FIELDS: Record<GribFieldGroup, number> = { wind: 2, pressure: 1, gust: 1, waves: 0 };
/** Size of one field, which covers the whole Earth. */
const ECMWF_FIELD_KB = 720;
/**
 * Points are rounded up to full tens before this is applied, so even one point counts as 10 KB.
 */
const KB_OF_TEN_POINTS = 10;

/**
 * Adds up the fields of the chosen groups: wind, pressure and waves at GFS are 2 + 1 + 9 = 12.
 */
const fieldCount = (counts: Record<GribFieldGroup, number>, params: readonly GribFieldGroup[]) =>
  params.reduce((total, group) => total + counts[group], 0);

/** Estimates the size of a download before it is started. */
export function presetDownloadSummary(preset: GribDownloadPreset, bounds: Box): GribDownloadSummary {
  const { hours, params } = preset;
  // An empty list counts as hour 0.
  const maxForecastHour = hours.at(-1) ?? 0;
  if (preset.source === 'gfs') {
    const step = preset.model === 'gfs_0p25' ? 0.25 : 1;
    // Partial cells are rounded up. A box of 10° × 10° has 100 cells at 1° and 1600 at 0.25°. East
    // must be greater than west, also across 180 degrees, or the width is negative.
    const cells =
      Math.ceil((bounds.north - bounds.south) / step) * Math.ceil((bounds.east - bounds.west) / step);
    // Waves are counted as a file of their own, so an hour has two files when waves are combined
    // with another group, and otherwise one.
    const filesAnHour = Number(params.some((group) => group !== 'waves')) + Number(params.includes('waves'));
    // For the preset "quick" and 100 cells: 6 hours × 2 give 12 files, and 100 × 12 fields × 2
    // bytes × 6 hours are 14,400 bytes, shown as 14 KB.
    return {
      modelLabel: preset.model === 'gfs_0p25' ? 'GFS 0.25°' : 'GFS 1.0°',
      files: hours.length * filesAnHour,
      resolution: `${step}°`,
      // Two bytes for each value.
      estimatedKb: Math.round((cells * fieldCount(GFS_FIELDS, params) * 2 * hours.length) / 1024),
      maxForecastHour,
    };
  }
  if (preset.source === 'ecmwf-opendata') {
    // The box has no effect, because whole fields are fetched and cropped afterwards.
    // "ecmwf-od-coastal" has 8 hours × 3 fields = 24 files, thus 17,280 KB.
    const files = hours.length * fieldCount(ECMWF_FIELDS, params);
    return {
      modelLabel:
        preset.ecmwfModel === 'aifs' ? 'ECMWF AIFS 0.25° (AI, Open Data)' : 'ECMWF IFS 0.25° (Open Data)',
      files,
      resolution: '0.25°',
      estimatedKb: files * ECMWF_FIELD_KB,
      maxForecastHour,
    };
  }
  // Here the size follows from the points alone, not from hours or groups: 111 points are 12 tens,
  // thus 120 KB. Until the land data is loaded, inland points are counted too.
  const { points, requests, resolution } = describeOpenMeteoGrid(bounds);
  return {
    modelLabel: 'ECMWF HRES 0.25°',
    files: requests,
    resolution: `${resolution}°`,
    estimatedKb: Math.ceil(points / 10) * KB_OF_TEN_POINTS,
    maxForecastHour,
  };
}
