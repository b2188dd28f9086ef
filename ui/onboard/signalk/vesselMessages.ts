import { attempt } from '../../core/kit/reportFaults';
import type { MeasuredAt, SignalKUpdate } from './applySignalKDelta';

/** A message of the boat's Signal K server about the boat itself, another vessel, a buoy or a shore station. */
export interface VesselNews {
  /** The subject: "vessels.urn:mrn:imo:mmsi:211000001". */
  context: string;
  isOwn: boolean;
  updates: readonly SignalKUpdate[];
  measuredAt: MeasuredAt;
}

const listeners = new Set<(news: VesselNews) => void>();

export function tellVesselNews(news: VesselNews): void {
  for (const listener of listeners) attempt(() => listener(news));
}

/** Subscribes to the server's messages about all vessels. Returns the unsubscribe function. */
export function hearVesselNews(listener: (news: VesselNews) => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}
