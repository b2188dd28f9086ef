import * as v from 'valibot';
import type { Text } from '../core/i18n/texts';
import { reportProblem } from '../core/store/problems';
import { readText } from '../core/store/smallStore';
import { type Stored, storedValue, transientKey } from '../core/store/storedValue';

/**
 * A stored value for what an alarm watches, such as the anchor's position; null while the alarm is off. A record that
 * can't be read is reported as a problem with the text `unreadable`: the sailor believes that the alarm is on.
 */
export function alarmRecord<T>(
  key: string,
  schema: v.GenericSchema<unknown, T>,
  unreadable: Text,
): Stored<T | null> {
  const stored = storedValue<T | null>(transientKey(key), v.nullable(schema), null);
  return {
    ...stored,
    read() {
      const record = stored.read();
      if (!record && readText(key) !== null) reportProblem({ id: key, text: unreadable });
      return record;
    },
  };
}
