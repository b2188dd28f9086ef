import { FILE_GONE } from '../common/chartPacks';
import { messageOf } from '../common/messageOf';

/** Free services ask programs to say who they are. */
export const USER_AGENT = 'Brivanta-Desktop/1.0';

/** Why a request failed. The message of `fetch` only says that it did; the reason is in its `cause`. */
export function failureReason(error: unknown): string {
  const { cause, message } = error as Error & { cause?: NodeJS.ErrnoException };
  if (cause?.code === 'UND_ERR_SOCKET') return 'The connection broke off';
  return cause?.message || message;
}

/** Why the download of a file failed: a file that its publisher has taken away comes at no later try. */
export function downloadFailure(error: unknown): string {
  const message = messageOf(error);
  return /^HTTP (404|410) /.test(message) ? FILE_GONE : message;
}
