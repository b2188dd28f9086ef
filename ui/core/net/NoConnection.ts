import { TextError } from '../i18n/textError';
import { requestFailures } from './texts';

/** The service could not be reached. Its message is meant for the sailor. */
export class NoConnection extends TextError {
  constructor(name: string) {
    super(requestFailures.unreachable, { name });
  }
}

/** For `.catch()` on an optional request: returns null if there is no connection, and rethrows any other error. */
export function nullWithoutConnection(error: unknown): null {
  if (error instanceof NoConnection) return null;
  throw error;
}
