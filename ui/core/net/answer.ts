import type { Message } from '../i18n/texts';

/** The load state of something that was asked for. The four never look alike. */
export type AnswerState =
  | { phase: 'loading' }
  /**
   * There was an answer: nothing is there. `reason` tells more, where that could be taken for an all-clear. `isOfAll`
   * when it speaks for all that the view shows, and not for one of its answers.
   */
  | { phase: 'nothing'; reason?: Message | undefined; isOfAll?: boolean }
  /** `isCut` when only the connection is missing; `isShort` when the reason has room at the chart's edge. */
  | { phase: 'failed'; reason: Message; isCut?: boolean; isShort?: boolean }
  /** `fetchedAt` tells when it came from its source; null for what has no such time, as the climate. */
  | { phase: 'ready'; fetchedAt: number | null; isOld: boolean };

/** What a service was asked for. A stored answer keeps the time at which it came from the service. */
export type Answer<T> =
  | Exclude<AnswerState, { phase: 'ready' }>
  | {
      phase: 'ready';
      value: T;
      fetchedAt: number;
      /** Stale: older than this service's answers are true. The view shows its age. */
      isOld: boolean;
    };
