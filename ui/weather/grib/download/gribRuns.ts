import { HOUR_MS } from '../../../../common/utcTime';
import { errorMessage, TextError } from '../../../core/i18n/textError';
import { defineTexts, type Message } from '../../../core/i18n/texts';
import { NoConnection, nullWithoutConnection } from '../../../core/net/NoConnection';
import type { GribFile, GribTimeStep } from '../decode/gribFile';

/** One run of a weather model. */
export interface GribRun {
  /** "20261220" */
  date: string;
  hour: '00' | '06' | '12' | '18';
}

export interface GribDownloadProgress {
  /** From 1. */
  currentStep: number;
  totalSteps: number;
  /** Hours since the model run. */
  currentHour: number;
  percent: number;
  phase: 'atmos' | 'wave' | 'done';
  /** Set while the download pauses because a service's request limit is reached. */
  waitsUntilMs?: number;
}

/** The result of a download. */
export interface GribDownload {
  file: GribFile;
  /** Forecast hours that are missing or incomplete. */
  missingHours: number[];
}

/** The data of one forecast hour. */
export interface GribHour {
  timeSteps: GribTimeStep[];
  parameters: string[];
  complete: boolean;
}

/** The runs that should be published by now, newest first. Runs start every six hours. */
export function recentRuns(
  now: number,
  readyAfterHours: number,
  count: number,
  hours: readonly GribRun['hour'][] = ['00', '06', '12', '18'],
): GribRun[] {
  const runs: GribRun[] = [];
  for (let time = now - readyAfterHours * HOUR_MS; runs.length < count; time -= 6 * HOUR_MS) {
    const started = new Date(Math.floor(time / (6 * HOUR_MS)) * 6 * HOUR_MS).toISOString();
    const hour = started.slice(11, 13) as GribRun['hour'];
    if (hours.includes(hour)) runs.push({ date: started.slice(0, 10).replaceAll('-', ''), hour });
  }
  return runs;
}

interface RunDownload {
  runs: readonly GribRun[];
  hours: readonly number[];
  /** Resolves with null if the server doesn't have the hour. Rejects if the whole run is unusable. */
  fetchHour(run: GribRun, hour: number): Promise<GribHour | null>;
  nameOf(run: GribRun): string;
  onProgress(progress: GribDownloadProgress): void;
  signal: AbortSignal;
}

/**
 * Downloads the newest run that has the last of `hours`. This hour is fetched first: servers publish a run hour by hour, so a
 * run that has it is complete. Other hours that fail are returned as `missingHours`. `download` is null when no run has the
 * last hour.
 */
export async function downloadNewestRun({
  runs,
  hours,
  fetchHour,
  nameOf,
  onProgress,
  signal,
}: RunDownload): Promise<{ download: GribDownload | null; lastError: Message | null }> {
  const lastHour = hours.at(-1);
  if (lastHour === undefined) return { download: null, lastError: null };
  const fetchOrder = [lastHour, ...hours.slice(0, -1)];
  let lastError: Message | null = null;
  for (const run of runs) {
    const fetchedHours: GribHour[] = [];
    const missingHours: number[] = [];
    try {
      for (const [i, currentHour] of fetchOrder.entries()) {
        const progress = { currentStep: i + 1, totalSteps: fetchOrder.length, currentHour };
        onProgress({ ...progress, percent: Math.round((i / fetchOrder.length) * 100), phase: 'atmos' });
        // A connection lost before the first hour ends the download. Later it only adds missing hours.
        const hour = await fetchHour(run, currentHour).catch((error) =>
          fetchedHours.length > 0 ? nullWithoutConnection(error) : Promise.reject(error),
        );
        signal.throwIfAborted();
        if (hour) fetchedHours.push(hour);
        if (!hour?.complete) missingHours.push(currentHour);
        if (i === 0 && !hour) break;
      }
      if (fetchedHours.length === 0) continue;
    } catch (error) {
      if (signal.aborted || error instanceof NoConnection) throw error;
      lastError = errorMessage(error);
      continue;
    }
    const timeSteps = fetchedHours.flatMap((hour) => hour.timeSteps);
    timeSteps.sort((a, b) => a.forecastHour - b.forecastHour);
    const parameters = [...new Set(fetchedHours.flatMap((hour) => hour.parameters))];
    const progress = { currentStep: fetchOrder.length, totalSteps: fetchOrder.length, currentHour: lastHour };
    onProgress({ ...progress, percent: 100, phase: 'done' });
    return {
      download: {
        file: { filename: nameOf(run), timeSteps, parameters },
        missingHours: missingHours.sort((a, b) => a - b),
      },
      lastError,
    };
  }
  return { download: null, lastError };
}

export const gribRuns = defineTexts({
  none: [
    'No GRIB data available from {{source}} — all recent {{model}} runs failed.',
    'Aucune donnée GRIB chez {{source}} : les derniers calculs de {{model}} ont tous échoué.',
  ],
  lastError: ['{{failure}} Last error: {{reason}}', '{{failure}} Dernière erreur : {{reason}}'],
});

/** The error for the sailor when no run could be downloaded. */
export function noRunError(source: string, model: string, lastError: Message | null): TextError {
  const failure = { text: gribRuns.none, values: { source, model } };
  return new TextError(
    lastError ? { text: gribRuns.lastError, values: { failure, reason: lastError } } : failure,
  );
}
