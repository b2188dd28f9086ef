import { create } from 'zustand';
import { messageOf } from '../../../../common/messageOf';
import { errorMessage, TextError } from '../../../core/i18n/textError';
import type { Message, Text, Values } from '../../../core/i18n/texts';
import { oneAtATime } from '../../../core/oneAtATime';
import type { GribFile } from '../decode/gribFile';
import { parseGribFile } from '../decode/parseGribClient';
import type { GribDownload } from '../download/gribRuns';
import { gribImport } from '../texts';
import { useGribStack } from './useGribStack';

/** The download or import of GRIB files. It continues while its panel is closed. */
export type GribJob =
  | { phase: 'idle' }
  | { phase: 'busy'; text: Text; values?: Values; percent: number }
  | { phase: 'failed'; reasons: readonly Message[] }
  | { phase: 'done'; missingHours: number[] };

type Report = (text: Text, values: Values | undefined, percent: number) => void;

interface GribJobStore {
  job: GribJob;
  /** Runs `work` and replaces the files in use by its result. A new job cancels the previous one. */
  fetchGrib(text: Text, work: (signal: AbortSignal, report: Report) => Promise<GribDownload>): Promise<void>;
  /** Imports files. The first one replaces the files in use, unless `isMerged`. All others are merged into it. */
  openGribFiles(files: readonly File[], isMerged?: boolean): Promise<void>;
  /** Cancels the job. Files that it has already imported stay in use. */
  cancel(): void;
  /** Dismisses the result of the last job. */
  dismiss(): void;
}

/**
 * The reason shown for a parsed file without time steps. For damaged files and unknown packings the parser has already thrown an
 * error.
 */
const reasonForEmpty = ({ isIncomplete }: GribFile) =>
  isIncomplete ? gribImport.otherGrid : gribImport.empty;

/** Store that runs downloads and imports, one at a time. */
export const useGribJob = create<GribJobStore>()((set) => {
  /** Cancels the previous job and returns the signal for the next one. */
  const cancelPrevious = oneAtATime();

  function start(text: Text): AbortSignal {
    const signal = cancelPrevious();
    set({ job: { phase: 'busy', text, percent: 0 } });
    return signal;
  }

  return {
    job: { phase: 'idle' },
    async fetchGrib(text, work) {
      const signal = start(text);
      const report: Report = (progressText, values, percent) => {
        if (!signal.aborted) set({ job: { phase: 'busy', text: progressText, values, percent } });
      };
      try {
        const { file, missingHours } = await work(signal, report);
        if (signal.aborted) return;
        if (file.timeSteps.length === 0) throw new TextError(reasonForEmpty(file));
        set({ job: { phase: 'done', missingHours } });
        await useGribStack.getState().importGrib(file);
      } catch (error) {
        if (!signal.aborted) set({ job: { phase: 'failed', reasons: [errorMessage(error)] } });
      }
    },
    async openGribFiles(files, isMerged = false) {
      const signal = start(gribImport.reading);
      const { importGrib, mergeGrib } = useGribStack.getState();
      const failures: Message[] = [];
      let isFirst = !isMerged;
      for (const [i, file] of files.entries()) {
        const values = { filename: file.name };
        const fail = (reason: Message) =>
          failures.push({ text: gribImport.ofFile, values: { ...values, reason } });
        set({ job: { phase: 'busy', text: gribImport.reading, values, percent: (i / files.length) * 100 } });
        const grib = await parseGribFile(file, signal).catch((error) => {
          const message = messageOf(error);
          return message.includes('unsupported packing template') ? message : { text: gribImport.unreadable };
        });
        if (signal.aborted) return;
        if (typeof grib === 'string' || 'text' in grib) fail(grib);
        else if (grib.timeSteps.length === 0) fail({ text: reasonForEmpty(grib) });
        else {
          await (isFirst ? importGrib(grib) : mergeGrib(grib));
          isFirst = false;
        }
      }
      if (signal.aborted) return;
      set({
        job:
          failures.length > 0 ? { phase: 'failed', reasons: failures } : { phase: 'done', missingHours: [] },
      });
    },
    cancel() {
      cancelPrevious();
      set({ job: { phase: 'idle' } });
    },
    dismiss: () => set(({ job }) => (job.phase === 'busy' ? {} : { job: { phase: 'idle' } })),
  };
});
