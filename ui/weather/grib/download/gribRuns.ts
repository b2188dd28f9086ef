import { HOUR_MS } from '../../../../common/utcTime';
import { TextError, toldBy } from '../../../core/i18n/textError';
import { defineTexts, type Told } from '../../../core/i18n/texts';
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
  /** Hours after the run. */
  currentHour: number;
  percent: number;
  phase: 'atmos' | 'wave' | 'done';
  /** Set while a service's limit is waited out. */
  waitsUntilMs?: number;
}

export interface GribDownload {
  file: GribFile;
  /** Forecast hours of which the server didn't give everything. */
  missingHours: number[];
}

/** What came for one forecast hour; incomplete when something of it is missing. */
export interface GribHour {
  timeSteps: GribTimeStep[];
  parameters: string[];
  complete: boolean;
}

/** The runs that should be ready by now, newest first. Runs start every six hours. */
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
  /** Null when the server hasn't got the hour. An error means that the run is of no use. */
  fetchHour(run: GribRun, hour: number): Promise<GribHour | null>;
  nameOf(run: GribRun): string;
  onProgress(progress: GribDownloadProgress): void;
  signal: AbortSignal;
}

/**
 * The newest run that is complete up to the last hour asked for, which is therefore fetched first: servers publish
 * a run hour by hour. Single hours that fail later on are counted. Null when no run has its last hour.
 */
export async function downloadNewestRun({
  runs,
  hours,
  fetchHour,
  nameOf,
  onProgress,
  signal,
}: RunDownload): Promise<{ download: GribDownload | null; lastError: Told | null }> {
  const last = hours.at(-1);
  if (last === undefined) return { download: null, lastError: null };
  const order = [last, ...hours.slice(0, -1)];
  let lastError: Told | null = null;
  for (const run of runs) {
    const found: GribHour[] = [];
    const missingHours: number[] = [];
    try {
      for (const [i, currentHour] of order.entries()) {
        const progress = { currentStep: i + 1, totalSteps: order.length, currentHour };
        onProgress({ ...progress, percent: Math.round((i / order.length) * 100), phase: 'atmos' });
        // Once something has come, a link that breaks off leaves single hours out.
        const hour = await fetchHour(run, currentHour).catch((error) =>
          found.length > 0 ? nullWithoutConnection(error) : Promise.reject(error),
        );
        signal.throwIfAborted();
        if (hour) found.push(hour);
        if (!hour?.complete) missingHours.push(currentHour);
        if (i === 0 && !hour) break;
      }
      if (found.length === 0) continue;
    } catch (error) {
      if (signal.aborted || error instanceof NoConnection) throw error;
      lastError = toldBy(error);
      continue;
    }
    const timeSteps = found.flatMap((hour) => hour.timeSteps);
    timeSteps.sort((a, b) => a.forecastHour - b.forecastHour);
    const parameters = [...new Set(found.flatMap((hour) => hour.parameters))];
    const progress = { currentStep: order.length, totalSteps: order.length, currentHour: last };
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

export function noRun(source: string, model: string, lastError: Told | null): TextError {
  const failure = { text: gribRuns.none, values: { source, model } };
  return new TextError(
    lastError ? { text: gribRuns.lastError, values: { failure, reason: lastError } } : failure,
  );
}
