/** The bridge carries sentences from the page to a plotter on the boat's network. It may be another program. */
export const NMEA_BRIDGE_PORT = 3001;

/** What the page posts to `/send`. */
export interface SentencesForPlotter {
  host: string;
  port: number;
  /** Whole sentences without line ends, in sending order. */
  sentences: string[];
  /** Milliseconds between two sentences. */
  delay: number;
}

/** Why a plotter has not got a route: the page says it in the sailor's language. The last two are the bridge's fault. */
export const PLOTTER_FAILURES = [
  ...(['refused', 'hungUp', 'unknown', 'unreachable', 'silent'] as const),
  ...(['noBridge', 'unreadable'] as const),
];
export type PlotterFailure = (typeof PLOTTER_FAILURES)[number];

/** A bridge of the sailor's own may give only its words, or none. */
export type BridgeSendResult =
  { ok: true; sent: number } | { ok: false; error?: string; why?: PlotterFailure; sent?: number };
