/** The window has gone while a watch was on, and has come back. */
export interface Interruption {
  /** Epoch milliseconds. */
  from: number;
  /** The sailor has closed it, and is asked whether the watches may end. */
  isClosed: boolean;
}
