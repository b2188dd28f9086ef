import type { TextLookup } from '../../core/i18n/texts';
import { logbook as texts } from '../texts';
import type { LogEntry } from './logbook';

/** Returns " (forecast)" or " (apparent)" to append to a value that wasn't measured; empty for a measured one. */
export const sourceSuffix = (source: LogEntry['windFrom'], t: TextLookup): string =>
  source ? ` (${t(texts[source])})` : '';
