import { FILE_GONE } from '../common/chartPacks';
import { messageOf } from '../common/messageOf';

/** The User-Agent header: free services want programs to identify themselves. */
export const USER_AGENT = 'Brivanta-Desktop/1.0';

/** Why a request failed. An error of `fetch` carries the reason in its `cause`. */
export function failureReason(error: unknown): string {
  const { cause, message } = error as Error & { cause?: NodeJS.ErrnoException };
  if (cause?.code === 'UND_ERR_SOCKET') return 'The connection broke off';
  return cause?.message || message;
}

/**
 * Why the download of a file failed. If the publisher has removed the file, the message says so, because a retry won't help.
 */
export function downloadFailure(error: unknown): string {
  const message = messageOf(error);
  return /^HTTP (404|410) /.test(message) ? FILE_GONE : message;
}
