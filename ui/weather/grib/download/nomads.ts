import { type Box, foldLongitude } from '../../../../common/sphere';
import { NoConnection, nullWithoutConnection } from '../../../core/net/NoConnection';
import { fetchService } from '../../../core/net/rateLimitedFetch';
import { cropTimeStepToBounds } from '../decode/cropGrib';
import type { GribFile, GribTimeStep } from '../decode/gribFile';
import { parseGribInWorker } from '../decode/parseGribClient';
import { mergeGribFiles } from '../files/mergeGribFiles';
import type { GfsModel, GribFieldGroup } from './gribDownloadPresets';
import {
  downloadNewestRun,
  type GribDownload,
  type GribDownloadProgress,
  type GribHour,
  type GribRun,
  noRunError,
  recentRuns,
} from './gribRuns';

/** Downloads NOAA's model GFS from NOMADS, a server that sends only the requested fields and area. */

const NOMADS_BASE_PATH = '/cgi-bin';
const NOMADS_FETCH_ATTEMPTS = 2;
/** Hours from the start of a run until it is published. */
const READY_AFTER_HOURS = 5;
const RUNS_TRIED = 3;

const NOMADS_FILTER_SCRIPTS: Record<GfsModel, string> = {
  gfs_0p25: 'filter_gfs_0p25.pl',
  gfs_1p00: 'filter_gfs_1p00.pl',
};
const NOMADS_ATMOS_VARS: Record<Exclude<GribFieldGroup, 'waves'>, string[]> = {
  wind: ['var_UGRD=on', 'var_VGRD=on', 'lev_10_m_above_ground=on'],
  pressure: ['var_PRMSL=on', 'lev_mean_sea_level=on'],
  gust: ['var_GUST=on', 'lev_surface=on'],
};
const NOMADS_WAVE_SCRIPT = 'filter_gfswave.pl';
/** Swells are numbered. The first one in sequence is the main swell. */
const NOMADS_WAVE_VARS = [
  ...['HTSGW', 'DIRPW', 'PERPW', 'WVHGT', 'WVDIR', 'WVPER', 'SWELL', 'SWDIR', 'SWPER'].map(
    (name) => `var_${name}=on`,
  ),
  'lev_surface=on',
  'lev_1_in_sequence=on',
];

export interface NomadsRequest {
  model: GfsModel;
  forecastHours: readonly number[];
  params: readonly GribFieldGroup[];
  bounds: Box;
}

/** The newest runs that should be published by now. */
export const recentGfsRuns = (count = RUNS_TRIED, now = Date.now()) =>
  recentRuns(now, READY_AFTER_HOURS, count);

/** The box rounded outward to whole degrees. Longitudes are 0 to 360, but negative for a box across Greenwich. */
function nomadsSubregionParams({ south, west, north, east }: Box): string[] {
  const westFolded = foldLongitude(west);
  const shift = westFolded - west + (westFolded < 0 && westFolded + east - west <= 0 ? 360 : 0);
  return [
    'subregion=',
    `toplat=${Math.ceil(north)}`,
    `leftlon=${Math.floor(west + shift)}`,
    `rightlon=${Math.ceil(east + shift)}`,
    `bottomlat=${Math.floor(south)}`,
  ];
}

function filterUrl(script: string, dir: string, file: string, parts: readonly string[]): string {
  const query = [`dir=${encodeURIComponent(dir)}`, `file=${file}`, ...parts];
  return `${NOMADS_BASE_PATH}/${script}?${query.join('&')}`;
}

const threeDigits = (hour: number) => String(hour).padStart(3, '0');

/** Path of the request for one hour's wind, pressure and gusts. */
export function nomadsAtmosUrl({ model, params, bounds }: NomadsRequest, run: GribRun, hour: number): string {
  const resolution = model.slice('gfs_'.length);
  const parts = params.flatMap((group) => (group === 'waves' ? [] : NOMADS_ATMOS_VARS[group]));
  return filterUrl(
    NOMADS_FILTER_SCRIPTS[model],
    `/gfs.${run.date}/${run.hour}/atmos`,
    `gfs.t${run.hour}z.pgrb2.${resolution}.f${threeDigits(hour)}`,
    [...parts, ...nomadsSubregionParams(bounds)],
  );
}

/** Path of the request for one hour's waves. */
export function nomadsWaveUrl({ bounds }: Pick<NomadsRequest, 'bounds'>, run: GribRun, hour: number): string {
  return filterUrl(
    NOMADS_WAVE_SCRIPT,
    `/gfs.${run.date}/${run.hour}/wave/gridded`,
    `gfswave.t${run.hour}z.global.0p25.f${threeDigits(hour)}.grib2`,
    [...NOMADS_WAVE_VARS, ...nomadsSubregionParams(bounds)],
  );
}

/** The server sent something other than a GRIB file, such as an error page. */
class NomadsError extends Error {}

async function readNomadsResponse(response: Response): Promise<Blob> {
  const contentType = response.headers.get('content-type') ?? '';
  if (/text\/(html|plain)/.test(contentType)) {
    const text = (await response.text().catch(() => '')).slice(0, 200).trim();
    throw new NomadsError(
      `NOAA NOMADS returned an error response (${response.status} ${contentType}). ${
        text
          ? `Details: ${text}`
          : 'The subregion may be invalid — check that longitudes are in [0, 360] and the forecast run is still available.'
      }`,
    );
  }
  const data = await response.blob();
  if (data.size < 100) {
    throw new NomadsError(
      `NOAA NOMADS returned an empty response (${data.size} bytes). The requested subregion may be invalid or the forecast run not yet available.`,
    );
  }
  const start = new Uint8Array(await data.slice(0, 200).arrayBuffer());
  const text = new TextDecoder().decode(start);
  if (!text.startsWith('GRIB')) {
    const readable = text.replace(/[^\x20-\x7E]/g, '.').slice(0, 100);
    throw new NomadsError(
      `NOAA NOMADS response is not a GRIB file (first bytes: "${readable}"). The request may be invalid.`,
    );
  }
  return data;
}

/** Fetches a file, with one retry. Null if the server doesn't have it or responds with an HTTP error. */
export async function fetchNomadsGrib(
  path: string,
  filename: string,
  signal: AbortSignal,
): Promise<GribFile | null> {
  for (let attempt = 1; ; attempt++) {
    const isLast = attempt === NOMADS_FETCH_ATTEMPTS;
    try {
      const response = await fetchService('nomads', path, { signal });
      // Not published yet. A retry wouldn't help, since this takes longer than the pause between two requests.
      if (response.status === 404) return null;
      if (response.ok) return await parseGribInWorker(await readNomadsResponse(response), filename, signal);
    } catch (error) {
      if (signal.aborted) throw error;
      const isUnsupported = (error as Error).message.includes('unsupported packing template');
      const hasReason = error instanceof NomadsError || error instanceof NoConnection;
      if (isUnsupported || (isLast && hasReason)) throw error;
    }
    if (isLast) return null;
  }
}

/** Fetches and merges the requested fields of one hour. Null if nothing usable was found. */
async function fetchHour(
  request: NomadsRequest,
  run: GribRun,
  hour: number,
  signal: AbortSignal,
  onWaves: () => void,
): Promise<GribHour | null> {
  const name = `${run.date}_${run.hour}z_f${threeDigits(hour)}.grb2`;
  const fetchedFiles = [];
  if (request.params.some((group) => group !== 'waves')) {
    fetchedFiles.push(await fetchNomadsGrib(nomadsAtmosUrl(request, run, hour), `GFS_${name}`, signal));
  }
  // Without the atmosphere the hour is dropped, so its waves aren't fetched.
  if (request.params.includes('waves') && !fetchedFiles.includes(null)) {
    onWaves();
    const waves = fetchNomadsGrib(nomadsWaveUrl(request, run, hour), `WAVE_${name}`, signal);
    fetchedFiles.push(await (fetchedFiles.length > 0 ? waves.catch(nullWithoutConnection) : waves));
  }
  const files = fetchedFiles.filter((file) => file !== null && file.timeSteps.length > 0) as GribFile[];
  // The wind needs both components.
  const hasWind = ({ fields }: GribTimeStep) => fields.windU && fields.windV;
  if (files.length === 0 || (request.params.includes('wind') && !files[0]?.timeSteps.every(hasWind)))
    return null;
  const { timeSteps, parameters } = (await mergeGribFiles(files)).merged;
  return {
    timeSteps: timeSteps.flatMap((step) => cropTimeStepToBounds(step, request.bounds) ?? []),
    parameters,
    complete: files.length === fetchedFiles.length,
  };
}

/** Downloads the newest run that is complete. */
export async function downloadNomadsGfs(
  request: NomadsRequest,
  onProgress: (progress: GribDownloadProgress) => void,
  signal: AbortSignal,
): Promise<GribDownload> {
  let lastProgress: GribDownloadProgress | undefined;
  const report = (progress: GribDownloadProgress) => {
    lastProgress = progress;
    onProgress(progress);
  };
  const onWaves = () => lastProgress && onProgress({ ...lastProgress, phase: 'wave' });
  const { download, lastError } = await downloadNewestRun({
    runs: recentGfsRuns(),
    hours: request.forecastHours,
    fetchHour: (run, hour) => fetchHour(request, run, hour, signal, onWaves),
    nameOf: (run) => `GFS+Wave ${run.date} ${run.hour}Z (NOAA)`,
    onProgress: report,
    signal,
  });
  if (download) return download;
  throw noRunError('NOAA NOMADS', 'GFS', lastError);
}
