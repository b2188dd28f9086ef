import { messageOf } from '../../../common/messageOf';
import { contentLanguage } from './language';
import { lookUp, type Text, type Told, type Values } from './texts';

/** An error that the sailor reads. Whoever keeps it keeps what `toldBy` gives, not its message. */
export class TextError extends Error {
  readonly told: Told;
  constructor(told: Text | Told, values?: Values) {
    super(lookUp(told, contentLanguage(), values));
    this.told = typeof told === 'string' || 'text' in told ? told : { text: told, values };
  }
}

/** What a caught value says, to be kept and looked up by the view. */
export const toldBy = (error: unknown): Told => (error instanceof TextError ? error.told : messageOf(error));
