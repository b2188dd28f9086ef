import { messageOf } from '../../../common/messageOf';
import { contentLanguage } from './language';
import { lookUp, type Message, type Text, type Values } from './texts';

/**
 * An error with a message for the user in both languages. Stores keep what `errorMessage` returns, which follows a change of language;
 * `message` is only in the language of the moment.
 */
export class TextError extends Error {
  readonly localized: Message;
  constructor(message: Text | Message, values?: Values) {
    super(lookUp(message, contentLanguage(), values));
    this.localized = typeof message === 'string' || 'text' in message ? message : { text: message, values };
  }
}

/** The message of a caught value, to be stored and translated by the view that shows it. */
export const errorMessage = (error: unknown): Message =>
  error instanceof TextError ? error.localized : messageOf(error);
