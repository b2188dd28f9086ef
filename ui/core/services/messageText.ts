/*
 * Passes a plain string through unchanged and translates any other message.
 */
import type { ServiceMessage } from '../../../common/servicesRegistry';
import type { TextLookup } from '../i18n/texts';

export const messageText = (message: ServiceMessage, t: TextLookup) =>
  typeof message === 'string' ? message : t(message);
