import { TextError } from '../i18n/textError';
import { answers } from './texts';

/** Nothing came from outside. Its message is meant for the sailor. */
export class NoConnection extends TextError {
  constructor(name: string) {
    super(answers.unreachable, { name });
  }
}

/** For what can do without: takes the lack of a connection for "not there", and passes on any other failure. */
export function nullWithoutConnection(error: unknown): null {
  if (error instanceof NoConnection) return null;
  throw error;
}
