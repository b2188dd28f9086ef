import { type Box, foldLongitude } from '../../../../common/sphere';
import { formatTransferTime } from '../../../core/i18n/durations';
import { defineTexts, type Text } from '../../../core/i18n/texts';

/** GRIB files over slow, expensive links: estimates of size and cost, and requests by e-mail. */

export type GribParam = 'WIND' | 'PRESS' | 'WAVE' | 'GUST' | 'CUR';

export type LinkId = 'iridium_go' | 'iridium_certus' | 'fleet_one' | 'starlink' | '4g' | 'wifi';

/** Speed in bits per second, cost in US dollars per 1,048,576 bytes. */
export const SATELLITE_LINKS: readonly { id: LinkId; name: string; speedBps: number; costPerMb: number }[] = [
  { id: 'iridium_go', name: 'Iridium GO!', speedBps: 2400, costPerMb: 8 },
  { id: 'iridium_certus', name: 'Iridium Certus 100', speedBps: 88_000, costPerMb: 3 },
  { id: 'fleet_one', name: 'Fleet One', speedBps: 100_000, costPerMb: 4 },
  { id: 'starlink', name: 'Starlink Maritime', speedBps: 50_000_000, costPerMb: 0 },
  { id: '4g', name: '4G/LTE', speedBps: 10_000_000, costPerMb: 0 },
  { id: 'wifi', name: 'WiFi (port)', speedBps: 50_000_000, costPerMb: 0 },
];

export const budget = defineTexts({
  presetMicro: ['Micro (sat)', 'Micro (sat)'],
  presetCoastal: ['Coastal', 'Côtier'],
  presetOffshore: ['Offshore', 'Hauturier'],
  presetPassage: ['Passage', 'Traversée'],
  warnSlow: [
    'Slow download expected — consider Micro preset',
    'Téléchargement lent prévu — envisagez le profil Micro',
  ],
  warnTooLarge: [
    'File too large for this connection — reduce resolution or area',
    'Fichier trop volumineux pour cette connexion — réduire résolution ou zone',
  ],
});

export interface GribBudgetPreset {
  id: 'micro' | 'coastal' | 'offshore' | 'passage';
  label: Text;
  /** Degrees. */
  resolution: number;
  forecastHours: number;
  /** Hours between two time steps. */
  stepInterval: number;
  params: readonly GribParam[];
  /** Added to the area on each side. */
  marginDeg: number;
}

/** Typical requests for the estimate of costs. */
export const GRIB_BUDGET_PRESETS: readonly GribBudgetPreset[] = [
  {
    id: 'micro',
    label: budget.presetMicro,
    resolution: 2,
    marginDeg: 2,
    forecastHours: 72,
    stepInterval: 12,
    params: ['WIND'],
  },
  {
    id: 'coastal',
    label: budget.presetCoastal,
    resolution: 0.25,
    marginDeg: 1,
    forecastHours: 48,
    stepInterval: 3,
    params: ['WIND', 'PRESS', 'WAVE'],
  },
  {
    id: 'offshore',
    label: budget.presetOffshore,
    resolution: 1,
    marginDeg: 3,
    forecastHours: 120,
    stepInterval: 6,
    params: ['WIND', 'PRESS', 'WAVE'],
  },
  {
    id: 'passage',
    label: budget.presetPassage,
    resolution: 2,
    marginDeg: 5,
    forecastHours: 168,
    stepInterval: 12,
    params: ['WIND', 'PRESS'],
  },
];

/** Number of fields for each requested parameter; 1 if absent. */
const GRIB_PARAM_WEIGHTS: Partial<Record<GribParam, number>> = { WIND: 2, WAVE: 3 };
const GRIB_BITS_PER_VALUE = 12;
const GRIB_OVERHEAD_FACTOR = 1.15;
const BYTES_PER_MB = 1_048_576;

/** Estimates the size of a GRIB file for an area. */
export function estimateGribSize(bounds: Box, preset: GribBudgetPreset) {
  const { marginDeg, resolution, params, forecastHours, stepInterval } = preset;
  const nodes = (from: number, to: number) => Math.ceil((to - from + 2 * marginDeg) / resolution) + 1;
  const gridPoints = nodes(bounds.south, bounds.north) * nodes(bounds.west, bounds.east);
  const parameters = params.reduce((total, param) => total + (GRIB_PARAM_WEIGHTS[param] ?? 1), 0);
  const forecastSteps = Math.ceil(forecastHours / stepInterval) + 1;
  const rawBytes = Math.ceil((gridPoints * GRIB_BITS_PER_VALUE * parameters * forecastSteps) / 8);
  const estimatedBytes = Math.ceil(rawBytes * GRIB_OVERHEAD_FACTOR);
  return { gridPoints, parameters, forecastSteps, rawBytes, estimatedBytes };
}

/** Estimates time and cost of a transfer, with a warning if it takes long. */
export function estimateLinkTransfer(bytes: number, linkId: LinkId) {
  const link = SATELLITE_LINKS.find(({ id }) => id === linkId);
  if (!link) throw new Error(`No link ${linkId}`);
  const seconds = Math.ceil((bytes * 8) / link.speedBps);
  const isSlow = linkId === 'iridium_go' && seconds > 600;
  return {
    seconds,
    label: formatTransferTime(seconds),
    costUsd: Math.round((bytes / BYTES_PER_MB) * link.costPerMb * 100) / 100,
    warning: seconds > 3600 ? budget.warnTooLarge : isSlow ? budget.warnSlow : null,
  };
}

/** The forecast hours of a preset. */
export function budgetForecastSteps({ forecastHours, stepInterval }: GribBudgetPreset): number[] {
  return Array.from({ length: Math.floor(forecastHours / stepInterval) + 1 }, (_, i) => i * stepInterval);
}

/** The preset that suits a link. */
export function budgetPresetForLink(linkId: LinkId): GribBudgetPreset['id'] {
  if (linkId === 'iridium_go') return 'micro';
  return linkId === 'iridium_certus' || linkId === 'fleet_one' ? 'offshore' : 'coastal';
}

/** Choices for a request to SailDocs, a service that sends GRIB files by e-mail. */
export const SAILDOCS_MODELS = ['GFS', 'ECMWF', 'RTOFS'] as const;
export const SAILDOCS_RESOLUTIONS = [0.25, 0.5, 1, 2] as const;
export const SAILDOCS_PARAMS: readonly GribParam[] = ['WIND', 'PRESS', 'WAVE', 'GUST', 'CUR'];

export interface SailDocsRequest {
  model: (typeof SAILDOCS_MODELS)[number];
  resolution: number;
  steps: readonly number[];
  params: readonly GribParam[];
}

const DEFAULT_STEPS = [0, 3, 6, 9, 12, 15, 18, 21, 24, 30, 36, 42, 48, 60, 72, 96, 120, 144, 168];

export const SAILDOCS_DEFAULT_REQUEST: SailDocsRequest = {
  model: 'GFS',
  resolution: 0.5,
  steps: DEFAULT_STEPS,
  params: ['WIND', 'PRESS', 'WAVE'],
};

const saildocs = defineTexts({
  presetCurrents: ['Currents (RTOFS)', 'Courants (RTOFS)'],
  presetCustom: ['Custom', 'Personnalisé'],
});

/** `custom` has no request: the sailor chooses model, resolution and parameters. */
export const SAILDOCS_PRESETS: readonly { id: string; label: Text; request: SailDocsRequest | null }[] = [
  {
    id: 'coastal',
    label: budget.presetCoastal,
    request: { ...SAILDOCS_DEFAULT_REQUEST, resolution: 0.25, steps: DEFAULT_STEPS.slice(0, 13) },
  },
  { id: 'offshore', label: budget.presetOffshore, request: SAILDOCS_DEFAULT_REQUEST },
  {
    id: 'passage',
    label: budget.presetPassage,
    request: {
      model: 'GFS',
      resolution: 2,
      steps: [0, 12, 24, 36, 48, 72, 96, 120, 144, 168],
      params: ['WIND', 'PRESS'],
    },
  },
  {
    id: 'currents',
    label: saildocs.presetCurrents,
    request: {
      model: 'RTOFS',
      resolution: 0.25,
      steps: [0, 6, 12, 24, 48, 72, 96, 120],
      params: ['CUR'],
    },
  },
  { id: 'custom', label: saildocs.presetCustom, request: null },
];

/** The mail service's names of the parameters. Null for currents: requests to its ocean model name no parameter. */
const REQUEST_WORDS: Record<GribParam, string | null> = {
  WIND: 'WIND',
  PRESS: 'PRESS',
  WAVE: 'WAVES',
  GUST: 'GUST',
  CUR: null,
};

/** A box in the service's format, "40N,50N,20W,10W", rounded outward to whole degrees. */
function wholeDegrees({ south, west, north, east }: Box): string {
  const side = (degrees: number, positive: string, negative: string) =>
    `${Math.abs(degrees)}${degrees < 0 ? negative : positive}`;
  const latitude = (degrees: number) => side(Math.max(-90, Math.min(90, degrees)), 'N', 'S');
  const longitude = (degrees: number) => side(foldLongitude(degrees), 'E', 'W');
  return [
    latitude(Math.floor(south)),
    latitude(Math.ceil(north)),
    longitude(Math.floor(west)),
    longitude(Math.ceil(east)),
  ].join();
}

/** The text of an e-mail that requests a GRIB file from SailDocs. */
export function buildSailDocsRequest(bounds: Box, request: Partial<SailDocsRequest> = {}): string {
  const { model, resolution, steps, params } = { ...SAILDOCS_DEFAULT_REQUEST, ...request };
  const parameterNames = params.flatMap((param) => REQUEST_WORDS[param] ?? []).join();
  const parts = [`${model}:${wholeDegrees(bounds)}`, `${resolution},${resolution}`, steps.join()];
  return `send ${(parameterNames ? [...parts, parameterNames] : parts).join('|')}`;
}

/** A link that opens the mail program with the request filled in. */
export function sailDocsMailtoUrl(address: string, text: string): string {
  return `mailto:${address}?subject=query&body=${encodeURIComponent(text)}`;
}
