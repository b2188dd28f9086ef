import * as v from 'valibot';
import type { Text } from '../core/i18n/texts';
import { reportProblem } from '../core/store/problems';
import { readText } from '../core/store/smallStore';
import { type Stored, storedValue, transientKey } from '../core/store/storedValue';

/**
 * Stored value with what an alarm needs to resume after a restart, such as the anchor's position; null while the alarm
 * is off. If it can't be read, the problem `unreadable` is reported, because the sailor believes that the alarm is on.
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
