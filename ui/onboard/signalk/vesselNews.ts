import { attempt } from '../../core/kit/reportFaults';
import type { MeasuredAt, SignalKUpdate } from './applySignalKDelta';

/** What the boat's server tells of any vessel, the own one among them, or of a buoy or station. */
export interface VesselNews {
  /** Whom it is about: "vessels.urn:mrn:imo:mmsi:211000001". */
  context: string;
  isOwn: boolean;
  updates: readonly SignalKUpdate[];
  measuredAt: MeasuredAt;
}

const listeners = new Set<(news: VesselNews) => void>();

export function tellVesselNews(news: VesselNews): void {
  for (const tell of listeners) attempt(() => tell(news));
}

/** Subscribes to all that the boat's server tells of any vessel. Returns the unsubscribe function. */
export function hearVesselNews(listener: (news: VesselNews) => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}
