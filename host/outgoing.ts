/** Services that give their data away want to know which program asks. */
export const USER_AGENT = 'Brivanta-Desktop/1.0';

/** Why a request failed: `fetch` itself says only that it did. */
export function failureReason(error: unknown): string {
  const { cause, message } = error as Error & { cause?: Error };
  return cause?.message || message;
}
