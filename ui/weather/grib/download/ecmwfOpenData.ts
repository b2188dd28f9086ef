import * as v from 'valibot';
import type { Box } from '../../../../common/sphere';
import { nullWithoutConnection } from '../../../core/net/NoConnection';
import { fetchService } from '../../../core/net/rateLimitedFetch';
import { cropTimeStepToBounds } from '../decode/cropGrib';
import { parseGribInWorker } from '../decode/parseGribClient';
import type { EcmwfModel, GribFieldGroup } from './gribDownloadPresets';
import {
  downloadNewestRun,
  type GribDownload,
  type GribDownloadProgress,
  type GribHour,
  type GribRun,
  noRunError,
  recentRuns,
} from './gribRuns';

/** Downloads the ECMWF's models IFS and AIFS, an AI model. Their files are global; single fields are fetched by byte range. */

const ECMWF_OPEN_DATA_PATHS: Record<EcmwfModel, string> = {
  ifs: 'ifs/0p25/oper',
  aifs: 'aifs-single/0p25/oper',
};
/** The service's names of the fields. From hour 93 to 144 gusts have the second name. */
const ECMWF_OPEN_DATA_FIELDS: Record<GribFieldGroup, string[]> = {
  wind: ['10u', '10v'],
  pressure: ['msl'],
  gust: ['10fg', '10fg3'],
  waves: [],
};
/** Hours from the start of a run until it is published. */
const READY_AFTER_HOURS = 8;
const RUNS_TRIED = 3;
/** Length of the runs of 06 and 18 UTC. */
const SHORT_RUN_HOURS = 90;
const FETCH_ATTEMPTS = 2;
const PARTIAL_CONTENT = 206;

export interface EcmwfRequest {
  model: EcmwfModel;
  forecastHours: readonly number[];
  params: readonly GribFieldGroup[];
  bounds: Box;
}

/** The newest runs that should be published by now and reach to the last of the wanted hours. */
export function recentEcmwfRuns(
  { model, forecastHours }: Pick<EcmwfRequest, 'model' | 'forecastHours'>,
  count = RUNS_TRIED,
  now = Date.now(),
): GribRun[] {
  const needsLongRun = model === 'ifs' && (forecastHours.at(-1) ?? 0) > SHORT_RUN_HOURS;
  return recentRuns(now, READY_AFTER_HOURS, count, needsLongRun ? ['00', '12'] : undefined);
}

/** Path of a file with one forecast hour, or of its index. */
export function ecmwfOpenDataUrl(
  { date, hour }: GribRun,
  forecastHour: number,
  extension: '.index' | '.grib2',
  model: EcmwfModel,
): string {
  const folder = `/forecasts/${date}/${hour}z/${ECMWF_OPEN_DATA_PATHS[model]}`;
  return `${folder}/${date}${hour}0000-${forecastHour}h-oper-fc${extension}`;
}

const IndexLine = v.object({
  param: v.string(),
  levtype: v.optional(v.string()),
  _offset: v.pipe(v.number(), v.integer(), v.minValue(0)),
  _length: v.pipe(v.number(), v.integer(), v.minValue(1)),
});

function readIndex(text: string): v.InferOutput<typeof IndexLine>[] {
  // Other lines are skipped first: a hundred thousand failures of `parseJson` would block the page.
  return (text.match(/^\{.*\}$/gm) ?? []).flatMap((line) => {
    const parsedLine = v.safeParse(v.pipe(v.string(), v.parseJson(), IndexLine), line);
    return parsedLine.success ? [parsedLine.output] : [];
  });
}

/** Fetches a path, with one retry since this server sometimes refuses for no reason. Null if it doesn't send the file. */
async function fetchWithRetry(path: string, status: number, signal: AbortSignal, range?: string) {
  for (let attempt = 1; attempt <= FETCH_ATTEMPTS; attempt++) {
    const request = fetchService('ecmwf', path, { signal, headers: range ? { Range: range } : {} });
    const response = await (attempt < FETCH_ATTEMPTS ? request.catch(nullWithoutConnection) : request);
    if (response?.status === status) return response;
    if (response?.status === 404) return null;
  }
  return null;
}

/** Fetches the requested fields of one forecast hour and crops them to the box. Null without both components of the wind. */
async function fetchEcmwfHour(
  { model, params, bounds }: EcmwfRequest,
  run: GribRun,
  hour: number,
  signal: AbortSignal,
): Promise<GribHour | null> {
  const index = await fetchWithRetry(ecmwfOpenDataUrl(run, hour, '.index', model), 200, signal);
  if (!index) return null;
  const wantedParams = params.flatMap((group) => ECMWF_OPEN_DATA_FIELDS[group]);
  const fields = readIndex(await index.text()).filter(
    ({ param, levtype = 'sfc' }) => levtype === 'sfc' && wantedParams.includes(param),
  );
  const pieces: Blob[] = [];
  for (const { _offset, _length } of fields) {
    const range = `bytes=${_offset}-${_offset + _length - 1}`;
    const path = ecmwfOpenDataUrl(run, hour, '.grib2', model);
    const piece = await fetchWithRetry(path, PARTIAL_CONTENT, signal, range);
    if (piece) pieces.push(await piece.blob());
  }
  const name = `ECMWF ${run.date} ${run.hour}z f${hour}`;
  const { timeSteps, parameters } = await parseGribInWorker(new Blob(pieces), name, signal);
  const cropped = timeSteps.flatMap((step) => cropTimeStepToBounds(step, bounds) ?? []);
  if (!cropped.some((step) => step.fields.windU && step.fields.windV)) return null;
  return { timeSteps: cropped, parameters, complete: pieces.length === fields.length };
}

/** Downloads the newest run that is complete. */
export async function downloadEcmwfOpenData(
  request: EcmwfRequest,
  onProgress: (progress: GribDownloadProgress) => void,
  signal: AbortSignal,
): Promise<GribDownload> {
  const model = request.model.toUpperCase();
  const { download, lastError } = await downloadNewestRun({
    runs: recentEcmwfRuns(request),
    hours: request.forecastHours,
    fetchHour: (run, hour) => fetchEcmwfHour(request, run, hour, signal),
    nameOf: (run) => `ECMWF ${model} ${run.date} ${run.hour}Z (Open Data)`,
    onProgress,
    signal,
  });
  if (download) return download;
  throw noRunError('ECMWF Open Data', model, lastError);
}
