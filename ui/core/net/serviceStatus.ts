import { create } from 'zustand';

/** An outside service that fails now. */
export interface ServiceStatusEntry {
  service: string;
  /** Its name for the sailor. */
  label: string;
  message: string;
  timestamp: number;
}

/** A service that keeps failing keeps its first message this long. */
const REPEAT_MS = 60_000;

const lastReport = new Map<string, number>();

/** The failing services, in the order in which they began to fail. */
export const useServiceErrors = create<readonly ServiceStatusEntry[]>()(() => []);

export const listServiceErrors = () => [...useServiceErrors.getState()];

export function reportServiceError(service: string, label: string, message: string) {
  const entries = listServiceErrors();
  const at = entries.findIndex((entry) => entry.service === service);
  const timestamp = Date.now();
  if (at >= 0 && timestamp - (lastReport.get(service) ?? 0) < REPEAT_MS) return;
  lastReport.set(service, timestamp);
  entries.splice(at < 0 ? entries.length : at, at < 0 ? 0 : 1, { service, label, message, timestamp });
  useServiceErrors.setState(entries, true);
}

export function clearServiceError(service: string) {
  const entries = listServiceErrors();
  const rest = entries.filter((entry) => entry.service !== service);
  if (rest.length < entries.length) useServiceErrors.setState(rest, true);
}

export const clearServiceErrors = () => useServiceErrors.setState([], true);

export const subscribeServiceErrors = (listener: () => void) => useServiceErrors.subscribe(() => listener());
