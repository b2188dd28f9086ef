/** The window has closed or crashed while a watch (anchor, AIS, alarm) was running, and the host has opened it again. */
export interface Interruption {
  /** Epoch milliseconds. */
  from: number;
  /** The user has closed the window, and is now asked whether the watches may end. */
  isClosed: boolean;
}
