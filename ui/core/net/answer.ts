import type { Message } from '../i18n/texts';

/** The load state of requested data. Views show the four phases differently. */
export type AnswerState =
  | { phase: 'loading' }
  /**
   * The service has responded, and has no data for the requested place or time. `reason` explains that where it could be
   * mistaken for an all-clear. `isViewEmpty` if the layer or panel shows nothing at all, even if others of its data are ready.
   */
  | { phase: 'nothing'; reason?: Message | undefined; isViewEmpty?: boolean }
  /**
   * `isOffline` if only the connection is missing. `isShort` if the reason fits into `LayerNotes`, the line at the chart's edge
   * that names layers without data. A longer one is replaced there by a general text.
   */
  | { phase: 'failed'; reason: Message; isOffline?: boolean; isShort?: boolean }
  /** `fetchedAt` is when the data left its source; null for timeless data such as the climate. */
  | { phase: 'ready'; fetchedAt: number | null; isOld: boolean };

/** The load state of data that is being loaded. */
export const LOADING = { phase: 'loading' } as const;

/** The load state of loaded data whose age isn't shown. */
export const READY: AnswerState = { phase: 'ready', fetchedAt: null, isOld: false };

/** The load state together with the data. */
export type Answer<T> =
  | Exclude<AnswerState, { phase: 'ready' }>
  | {
      phase: 'ready';
      value: T;
      /** When the service sent it, in epoch milliseconds, also if it comes from a cache. */
      fetchedAt: number;
      /** Stale: the view shows its age. */
      isOld: boolean;
    };
