import type { StoreApi } from 'zustand';
import { messageOf } from '../../../common/messageOf';
import { errorMessage, isFullDisk } from '../i18n/textError';
import { reportProblem } from '../store/problems';
import { storage } from '../store/storedValue';
import { boundary } from './texts';

/** Errors that aren't faults of the program: an aborted request, and the browser's harmless "ResizeObserver loop" warning. */
const isHarmless = (fault: unknown) =>
  (fault instanceof DOMException && fault.name === 'AbortError') ||
  /^ResizeObserver loop/.test(messageOf(fault));

/**
 * Reports uncaught errors outside of views to the user: in timers, event handlers and promises. A full disk is reported each
 * time, any other error once per session.
 */
export function reportFaults() {
  const reported = new Set<string>();
  const report = (fault: unknown) => {
    if (isFullDisk(fault)) return reportProblem({ id: 'storage', text: storage.refused });
    const message = messageOf(fault);
    const kind = message.replace(/\d+/g, '#'); // the same error with another position or time isn't reported again
    if (isHarmless(fault) || reported.has(kind)) return;
    reported.add(kind);
    reportProblem({ id: 'fault', text: boundary.fault, values: { message: errorMessage(fault) } });
  };
  // Errors in a worker arrive with `error: null`. They are reported where the worker was started.
  window.addEventListener('error', ({ error, message }) => error !== null && report(error ?? message));
  window.addEventListener('unhandledrejection', ({ reason }) => report(reason));
}

/** Runs a step and reports an error instead of throwing it, so that the next, independent steps still run. */
export function attempt<T>(step: () => T): T | undefined {
  try {
    return step();
  } catch (error) {
    reportError(error);
  }
}

/**
 * Subscribes a listener to a store and returns the unsubscribe function. An error in the listener is reported: thrown inside a
 * plain `subscribe`, it would keep all later listeners, including views, from being called.
 */
export function onChangeOf<T>(store: Pick<StoreApi<T>, 'subscribe'>, listener: (now: T, before: T) => void) {
  return store.subscribe((now, before) => attempt(() => listener(now, before)));
}
