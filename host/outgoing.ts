/** Free services ask programs to say who they are. */
export const USER_AGENT = 'Brivanta-Desktop/1.0';

/** Why a request failed. The message of `fetch` only says that it did; the reason is in its `cause`. */
export function failureReason(error: unknown): string {
  const { cause, message } = error as Error & { cause?: NodeJS.ErrnoException };
  if (cause?.code === 'UND_ERR_SOCKET') return 'The connection broke off';
  return cause?.message || message;
}
