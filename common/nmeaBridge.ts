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

export type BridgeSendResult = { ok: true; sent: number } | { ok: false; error?: string };
