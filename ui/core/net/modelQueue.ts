/** The queue for the local language model, one for the whole program: a sailor's computer can write one text at a time. */

interface Turn {
  /** A question of the sailor. It goes ahead of the texts that the program requests automatically. */
  isFromSailor: boolean;
  begin(): void;
  /** Aborts an automatic text so that a question can go first. */
  interrupt?: (() => void) | undefined;
}

let current: Turn | null = null;
const waiting: Turn[] = [];

function beginNext() {
  if (current) return;
  const next = waiting.find(({ isFromSailor }) => isFromSailor) ?? waiting[0];
  if (!next) return;
  waiting.splice(waiting.indexOf(next), 1);
  current = next;
  next.begin();
}

/**
 * Waits until the language model is free. Resolves to the function that releases it, which must be called. Rejects when
 * aborted while waiting.
 */
export function acquireModel(
  signal: AbortSignal | undefined,
  { isFromSailor = true, interrupt }: Partial<Pick<Turn, 'isFromSailor' | 'interrupt'>> = {},
): Promise<() => void> {
  return new Promise((resolve, reject) => {
    signal?.throwIfAborted();
    const turn: Turn = {
      isFromSailor,
      interrupt,
      begin() {
        signal?.removeEventListener('abort', leaveQueue);
        resolve(() => {
          if (current !== turn) return;
          current = null;
          beginNext();
        });
      },
    };
    const leaveQueue = () => {
      waiting.splice(waiting.indexOf(turn), 1);
      reject(signal?.reason);
    };
    signal?.addEventListener('abort', leaveQueue, { once: true });
    waiting.push(turn);
    if (isFromSailor) current?.interrupt?.();
    beginNext();
  });
}
