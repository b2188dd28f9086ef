import { create } from 'zustand';
import { messageOf } from '../../../../common/messageOf';
import { TextError, toldBy } from '../../../core/i18n/textError';
import type { Text, Told, Values } from '../../../core/i18n/texts';
import type { GribFile } from '../decode/gribFile';
import { parseGribFile } from '../decode/parseGribClient';
import type { GribDownload } from '../download/gribRuns';
import { gribImport } from '../texts';
import { useGribStack } from './useGribStack';

/** Getting a forecast file, from wherever: it goes on while its panel is closed. */
export type GribJob =
  | { phase: 'idle' }
  | { phase: 'busy'; text: Text; values?: Values; percent: number }
  | { phase: 'failed'; reasons: readonly Told[] }
  | { phase: 'done'; missingHours: number[] };

type Report = (text: Text, values: Values | undefined, percent: number) => void;

interface GribJobStore {
  job: GribJob;
  /** Puts the file that the work brings in place of the others. A new job ends the one before. */
  fetchGrib(text: Text, work: (signal: AbortSignal, report: Report) => Promise<GribDownload>): Promise<void>;
  /** The first file replaces those in use, or is laid under them; the others are laid under it. */
  openGribFiles(files: readonly File[], under?: boolean): Promise<void>;
  /** Ends the work; nothing of it is used. */
  cancel(): void;
  /** The sailor has read how the last work ended. */
  putAway(): void;
}

/** What is damaged or packed in an unknown way has failed before. */
const whyEmpty = ({ isIncomplete }: GribFile) => (isIncomplete ? gribImport.otherGrid : gribImport.empty);

export const useGribJob = create<GribJobStore>()((set) => {
  let running = new AbortController();

  function start(text: Text): AbortSignal {
    running.abort();
    running = new AbortController();
    set({ job: { phase: 'busy', text, percent: 0 } });
    return running.signal;
  }

  return {
    job: { phase: 'idle' },
    async fetchGrib(text, work) {
      const signal = start(text);
      const report: Report = (news, values, percent) => {
        if (!signal.aborted) set({ job: { phase: 'busy', text: news, values, percent } });
      };
      try {
        const { file, missingHours } = await work(signal, report);
        if (signal.aborted) return;
        if (file.timeSteps.length === 0) throw new TextError(whyEmpty(file));
        set({ job: { phase: 'done', missingHours } });
        await useGribStack.getState().importGrib(file);
      } catch (error) {
        if (!signal.aborted) set({ job: { phase: 'failed', reasons: [toldBy(error)] } });
      }
    },
    async openGribFiles(files, under = false) {
      const signal = start(gribImport.reading);
      const { importGrib, mergeGrib } = useGribStack.getState();
      const failures: Told[] = [];
      let isFirst = !under;
      for (const [i, file] of files.entries()) {
        const values = { filename: file.name };
        const fail = (reason: Told) =>
          failures.push({ text: gribImport.ofFile, values: { ...values, reason } });
        set({ job: { phase: 'busy', text: gribImport.reading, values, percent: (i / files.length) * 100 } });
        const grib = await parseGribFile(file, signal).catch((error) => {
          const message = messageOf(error);
          return message.includes('unsupported packing template') ? message : { text: gribImport.unreadable };
        });
        if (signal.aborted) return;
        if (typeof grib === 'string' || 'text' in grib) fail(grib);
        else if (grib.timeSteps.length === 0) fail({ text: whyEmpty(grib) });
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
      running.abort();
      set({ job: { phase: 'idle' } });
    },
    putAway: () => set(({ job }) => (job.phase === 'busy' ? {} : { job: { phase: 'idle' } })),
  };
});
