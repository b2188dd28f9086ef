import { create } from 'zustand';

/** A failing outside service. */
export interface ServiceStatusEntry {
  service: string;
  /** Its name for the sailor. */
  label: string;
  message: string;
  timestamp: number;
}

/** While a service keeps failing, its message is replaced by a newer one only after this time. */
const REPEAT_MS = 60_000;

/** When the shown message of each service was reported. */
const reportedAt = new Map<string, number>();

/** The failing services, in the order in which they began to fail. */
export const useServiceErrors = create<readonly ServiceStatusEntry[]>()(() => []);

export const listServiceErrors = () => [...useServiceErrors.getState()];

export function reportServiceError(service: string, label: string, message: string) {
  const entries = listServiceErrors();
  const index = entries.findIndex((entry) => entry.service === service);
  const timestamp = Date.now();
  if (index >= 0 && timestamp - (reportedAt.get(service) ?? 0) < REPEAT_MS) return;
  reportedAt.set(service, timestamp);
  const entry = { service, label, message, timestamp };
  useServiceErrors.setState(index < 0 ? [...entries, entry] : entries.with(index, entry), true);
}

export function clearServiceError(service: string) {
  const entries = listServiceErrors();
  const otherEntries = entries.filter((entry) => entry.service !== service);
  if (otherEntries.length < entries.length) useServiceErrors.setState(otherEntries, true);
}

export const clearServiceErrors = () => useServiceErrors.setState([], true);

export const subscribeServiceErrors = (listener: () => void) => useServiceErrors.subscribe(() => listener());
