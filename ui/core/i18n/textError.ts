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

/** Whether a write failed because the disk, or the browser's share of it, is full. */
export const isFullDisk = (error: unknown) =>
  (error instanceof DOMException && error.name === 'QuotaExceededError') ||
  /full disk|disk full|no.space/i.test(messageOf(error));

/**
 * Whether the browser's database can't read or write its files. Chromium then says "Internal error committing transaction." or the
 * like, mostly on a full disk.
 */
const isUnusableDisk = (error: unknown) =>
  (error instanceof DOMException && error.name === 'UnknownError') ||
  /^Internal error|^The transaction was aborted/.test(messageOf(error));

const FULL_DISK = ['the disk is full', 'le disque est plein'] as const;
const UNUSABLE_DISK = [
  'the disk, which may be full or failing, can’t be used now',
  'le disque, peut-être plein ou en panne, est inutilisable pour l’instant',
] as const;

/** The message of a caught value, to be stored and translated by the view that shows it. */
export function errorMessage(error: unknown): Message {
  if (error instanceof TextError) return error.localized;
  if (isFullDisk(error)) return { text: FULL_DISK };
  return isUnusableDisk(error) ? { text: UNUSABLE_DISK } : messageOf(error);
}
