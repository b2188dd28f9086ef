interface Turn {
  /** By the sailor. What the program asks by itself waits for it. */
  isAsked: boolean;
  begin(): void;
  /** Ends a text that nobody has asked for; its writer takes another turn. */
  makeWay?: (() => void) | undefined;
}

let current: Turn | null = null;
const waiting: Turn[] = [];

function beginNext() {
  if (current) return;
  const asked = waiting.findIndex(({ isAsked }) => isAsked);
  [current = null] = waiting.splice(Math.max(0, asked), 1);
  current?.begin();
}

/**
 * Waits for the language model: on the sailor's own computer it writes one text at a time, and his questions come first.
 * Returns what lets the next one begin. Rejects when it is cancelled before.
 */
export function acquireModel(
  signal: AbortSignal | undefined,
  { isAsked = true, makeWay }: Partial<Pick<Turn, 'isAsked' | 'makeWay'>> = {},
): Promise<() => void> {
  return new Promise((resolve, reject) => {
    signal?.throwIfAborted();
    const turn: Turn = {
      isAsked,
      makeWay,
      begin() {
        signal?.removeEventListener('abort', leave);
        resolve(() => {
          if (current !== turn) return;
          current = null;
          beginNext();
        });
      },
    };
    const leave = () => {
      waiting.splice(waiting.indexOf(turn), 1);
      reject(signal?.reason);
    };
    signal?.addEventListener('abort', leave, { once: true });
    waiting.push(turn);
    if (isAsked) current?.makeWay?.();
    beginNext();
  });
}
