/** An interruption of the watches (anchor, collisions, man overboard and others): the window was closed or crashed, and the host has reopened it. */
export interface Interruption {
  /** Epoch milliseconds. */
  from: number;
  /** The user has closed the window, and is now asked whether the watches may end. */
  isClosed: boolean;
  /** The program has restarted by itself: the sailor may be asleep. */
  isUnattended: boolean;
}
