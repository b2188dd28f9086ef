/** Port of the bridge that sends NMEA sentences from the page to a plotter on the boat's network. Another program may provide it. */
export const NMEA_BRIDGE_PORT = 3001;

/** Body of `POST /send`. */
export interface SentencesForPlotter {
  host: string;
  port: number;
  /** Whole sentences without line ends, in sending order. */
  sentences: string[];
  /** Milliseconds between two sentences. */
  delay: number;
}

/** Why a plotter hasn't received a route. The page has a text for each. */
export const PLOTTER_FAILURES = [
  'refused',
  'hungUp',
  'unknown', // no device in the network has the plotter's name
  'unreachable',
  'silent',
  // Faults of the bridge, not of the plotter:
  'noBridge',
  'unreadable',
] as const;
export type PlotterFailure = (typeof PLOTTER_FAILURES)[number];

/** Response of `POST /send`. Another program's bridge may send only an `error` text, or no reason at all. */
export type BridgeSendResult =
  { ok: true; sent: number } | { ok: false; error?: string; why?: PlotterFailure; sent?: number };
