import type { SignalKUpdate } from './applySignalKDelta';

interface Heard {
  timestamp: string;
  at: number;
  /** The connection on which it last came. */
  connection: number;
}

/**
 * Tells how old a value is. On every new connection the server first sends all that it remembers, however old. A value
 * with the same timestamp as before is therefore not new. The clocks on board may differ, so a timestamp is compared
 * only with that of the server's greeting, and only for the first value of each sensor on a connection.
 */
export class SignalKArrivals {
  private readonly heard = new Map<string, Heard>();
  /** The sensor that last knew the value of a path. */
  private readonly speakers = new Map<string, string>();
  private connection = 0;
  private greetedAt = Number.NaN;

  greeted(timestamp: string | undefined): void {
    this.connection++;
    this.greetedAt = Date.parse(timestamp ?? '');
  }

  /** When the value was measured, by this computer's clock. */
  measuredAt(path: string, { timestamp, $source = '' }: SignalKUpdate, value: unknown, now: number): number {
    // A null from one sensor must not replace the value of another.
    if (value === null && this.speakers.get(path) !== $source) return Number.NEGATIVE_INFINITY;
    this.speakers.set(path, $source);
    if (!timestamp) return now;
    const sensor = `${path} ${$source}`;
    const last = this.heard.get(sensor);
    const { connection } = this;
    const isFirst = last?.connection !== connection;
    const at = last?.timestamp === timestamp ? last.at : now - (isFirst ? this.ageWhenGreeted(timestamp) : 0);
    this.heard.set(sensor, { timestamp, at, connection });
    return at;
  }

  private ageWhenGreeted(timestamp: string): number {
    return Math.max(0, this.greetedAt - Date.parse(timestamp) || 0);
  }
}
