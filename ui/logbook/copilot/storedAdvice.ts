import * as v from 'valibot';
import type { Message } from '../../core/i18n/texts';
import { storedValue, transientKey } from '../../core/store/storedValue';
import { SENSORS } from './silence';
import type { CopilotAdvice } from './useCopilot';

const Severity = v.picklist(['info', 'caution', 'warning']);
const Pair: v.GenericSchema<unknown, Message> = v.object({ text: v.tuple([v.string(), v.string()]) });
const StoredAdvice: v.GenericSchema<unknown, CopilotAdvice> = v.object({
  id: v.string(),
  timestamp: v.number(),
  severity: Severity,
  findings: v.array(
    v.object({ about: v.string(), severity: Severity, text: Pair, value: v.optional(v.number()) }),
  ),
  text: v.string(),
  mcpToolsUsed: v.array(v.string()),
});
/** So that a restart neither loses what was told nor tells it again. */
export const storedAdvice = storedValue(
  transientKey('brivanta-copilot'),
  v.object({
    sessionId: v.string(),
    adviceHistory: v.pipe(v.array(StoredAdvice), v.readonly()),
    isUnseen: v.boolean(),
    /** The sensors that had fallen silent: after a restart nobody else knows that they ever spoke. */
    silent: v.optional(
      v.pipe(v.array(v.object({ sensor: v.picklist(SENSORS), heardAt: v.number() })), v.readonly()),
      [],
    ),
  }),
  { sessionId: '', adviceHistory: [], isUnseen: false, silent: [] },
);
