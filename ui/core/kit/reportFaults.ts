import type { StoreApi } from 'zustand';
import { messageOf } from '../../../common/messageOf';
import { reportProblem } from '../store/problems';
import { storage } from '../store/storedValue';
import { boundary } from './texts';

/** What is stopped on purpose, and a remark of the browser about its own timing. */
const isNoFault = (fault: unknown) =>
  (fault instanceof DOMException && fault.name === 'AbortError') ||
  /^ResizeObserver loop/.test(messageOf(fault));

/** How the browser's stores refuse a write for want of room. */
const isFullDisk = (message: string) => /disk full|quota|no space left/i.test(message);

/**
 * Reports errors outside of any view: in a timer, in a handler, in a promise that nobody awaits. Once for each fault,
 * however often it comes back.
 */
export function reportFaults() {
  const told = new Set<string>();
  const tell = (fault: unknown) => {
    const message = messageOf(fault);
    if (isFullDisk(message)) return reportProblem({ id: 'storage', text: storage.refused });
    const kind = message.replace(/\d+/g, '#'); // a position or a time in it makes no new fault
    if (isNoFault(fault) || told.has(kind)) return;
    told.add(kind);
    reportProblem({ id: 'fault', text: boundary.fault, values: { message } });
  };
  // A worker's error event comes without its error: whoever started the worker reports it.
  window.addEventListener('error', ({ error, message }) => error !== null && tell(error ?? message));
  window.addEventListener('unhandledrejection', ({ reason }) => tell(reason));
}

/** Runs one of several steps that don't depend on each other: an error is reported, and the next ones still run. */
export function attempt<T>(step: () => T): T | undefined {
  try {
    return step();
  } catch (error) {
    reportError(error);
  }
}

/**
 * Subscribes `follow` to a store, and returns the unsubscribe function. Subscribed to directly, a listener that
 * throws would keep all later ones, views among them, from hearing of the change.
 */
export function onChangeOf<T>(store: Pick<StoreApi<T>, 'subscribe'>, follow: (now: T, before: T) => void) {
  return store.subscribe((now, before) => attempt(() => follow(now, before)));
}
