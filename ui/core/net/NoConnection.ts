import { contentLanguage } from '../i18n/language';
import { textsIn } from '../i18n/texts';
import { answers } from './texts';

/** Nothing came from outside. Its message is meant for the sailor. */
export class NoConnection extends Error {
  constructor(name: string) {
    super(textsIn(contentLanguage())(answers.unreachable, { name }));
  }
}

/** For what can do without: takes the lack of a connection for "not there", and passes on any other failure. */
export function nullWithoutConnection(error: unknown): null {
  if (error instanceof NoConnection) return null;
  throw error;
}
