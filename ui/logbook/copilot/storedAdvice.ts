import * as v from 'valibot';
import type { Message } from '../../core/i18n/texts';
import { storedValue, transientKey } from '../../core/store/storedValue';
import { SENSORS } from './silentSensors';
import type { CopilotAdvice } from './useCopilot';

const Severity = v.picklist(['info', 'caution', 'warning']);
const StoredMessage: v.GenericSchema<unknown, Message> = v.object({
  text: v.tuple([v.string(), v.string()]),
});
const StoredAdvice: v.GenericSchema<unknown, CopilotAdvice> = v.object({
  id: v.string(),
  timestamp: v.number(),
  severity: Severity,
  findings: v.array(
    v.object({ about: v.string(), severity: Severity, text: StoredMessage, value: v.optional(v.number()) }),
  ),
  text: v.string(),
  mcpToolsUsed: v.array(v.string()),
});

/**
 * The state of the copilot, which warns of what the instruments show, in the browser's storage. So advice is still shown after a
 * restart, and isn't reported again.
 */
export const storedAdvice = storedValue(
  transientKey('brivanta-copilot'),
  v.object({
    sessionId: v.string(),
    adviceHistory: v.pipe(v.array(StoredAdvice), v.readonly()),
    isUnseen: v.boolean(),
    /** Sensors that have stopped reporting. After a restart nothing else shows that they existed. */
    silent: v.optional(
      v.pipe(v.array(v.object({ sensor: v.picklist(SENSORS), heardAt: v.number() })), v.readonly()),
      [],
    ),
  }),
  { sessionId: '', adviceHistory: [], isUnseen: false, silent: [] },
);
