import type { SignalKUpdate } from './applySignalKDelta';

interface Arrival {
  /** The server's timestamp. */
  timestamp: string;
  /** When the value was measured, by this computer's clock. */
  measuredMs: number;
  /** Number of the connection on which the value last arrived. */
  connection: number;
}

/**
 * Finds out when values were measured, by this computer's clock. Normally that is when they arrive. But at the start of a
 * connection the server also sends stored values, which can be old. So the first value of each sensor gets an age: the time
 * from its timestamp to that of the server's hello. A value with the same timestamp as before wasn't measured again. Timestamps
 * aren't compared with this computer's clock, which may differ from those on board.
 */
export class SignalKArrivals {
  /** The last arrival of each sensor's value, by path and `$source`. */
  private readonly arrivals = new Map<string, Arrival>();
  /** The `$source` of the last value of each path. */
  private readonly lastSources = new Map<string, string>();
  private connection = 0;
  private greetedAt = Number.NaN;

  /** Called at the server's hello, with its timestamp. */
  greeted(timestamp: string | undefined): void {
    this.connection++;
    this.greetedAt = Date.parse(timestamp ?? '');
  }

  /** When the value was measured, by this computer's clock. */
  measuredAt(path: string, { timestamp, $source = '' }: SignalKUpdate, value: unknown, now: number): number {
    // A null from one sensor must not replace the value of another, so it counts as infinitely old.
    if (value === null && this.lastSources.get(path) !== $source) return Number.NEGATIVE_INFINITY;
    this.lastSources.set(path, $source);
    if (!timestamp) return now;
    const sensor = `${path} ${$source}`;
    const last = this.arrivals.get(sensor);
    const { connection } = this;
    const isFirst = last?.connection !== connection;
    const measuredMs =
      last?.timestamp === timestamp ? last.measuredMs : now - (isFirst ? this.ageAtHello(timestamp) : 0);
    this.arrivals.set(sensor, { timestamp, measuredMs, connection });
    return measuredMs;
  }

  private ageAtHello(timestamp: string): number {
    return Math.max(0, this.greetedAt - Date.parse(timestamp) || 0);
  }
}
