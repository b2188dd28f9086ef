import type { TextLookup } from '../../core/i18n/texts';
import { logbook as texts } from '../texts';
import type { LogEntry } from './logbook';

/** Returns " (forecast)" or " (apparent)" to append to a logged value; empty if it is a true wind or pressure measured on board. */
export const sourceSuffix = (source: LogEntry['windFrom'], t: TextLookup): string =>
  source ? ` (${t(texts[source])})` : '';
