import { attempt } from '../../core/kit/reportFaults';
import type { MeasuredAt, SignalKUpdate } from './applySignalKDelta';

/** A message of the boat's Signal K server about the boat itself, another vessel, a buoy or a shore station. */
export interface VesselMessage {
  /** The subject: "vessels.urn:mrn:imo:mmsi:211000001". */
  context: string;
  isOwn: boolean;
  updates: readonly SignalKUpdate[];
  measuredAt: MeasuredAt;
}

const listeners = new Set<(message: VesselMessage) => void>();

export function publishVesselMessage(message: VesselMessage): void {
  for (const listener of listeners) attempt(() => listener(message));
}

/** Subscribes to the server's messages about all vessels. Returns the unsubscribe function. */
export function onVesselMessage(listener: (message: VesselMessage) => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}
