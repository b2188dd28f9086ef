import { messageOf } from './messageOf';

export type Words = readonly [english: string, french: string];

/** Faults of charts for which the page has an explanation of its own, with the remedy. */
export type ChartFaultCode =
  | 'cellsDamaged'
  | 'chartHeld'
  | 'noCells'
  | 'publisherFails'
  | 'fileGone'
  | 'gdalMissing'
  | 'gdalWithoutData';

/** Why something failed in the host, as the page gets it. */
export interface FaultReport {
  words: Words;
  code?: ChartFaultCode;
  /** What the page's explanation names: the damaged cells, the server's answer. */
  details?: string;
}

/** An error of the program's own, with its message in both languages. */
export class Fault extends Error {
  readonly report: FaultReport;

  constructor(words: Words, { cause, ...more }: Omit<FaultReport, 'words'> & ErrorOptions = {}) {
    super(words[0], { cause });
    this.report = { words, ...more };
  }
}

/** Reports a caught value. What the system, a server or another program says stays as it is. */
export function reportOf(error: unknown): FaultReport {
  const { report } = Object(error) as Partial<Fault>;
  const message = messageOf(error);
  return report ?? { words: [message, message] };
}

/** The message of a caught value in both languages. */
export const wordsOf = (error: unknown): Words => reportOf(error).words;
