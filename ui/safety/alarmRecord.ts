import * as v from 'valibot';
import type { Text } from '../core/i18n/texts';
import { reportProblem } from '../core/store/problems';
import { readText } from '../core/store/smallStore';
import { type Stored, storedValue, transientKey } from '../core/store/storedValue';

/** What an alarm watches over, stored for as long as it does. One that can't be restored is told, not forgotten. */
export function alarmRecord<T>(
  key: string,
  schema: v.GenericSchema<unknown, T>,
  lost: Text,
): Stored<T | null> {
  const stored = storedValue<T | null>(transientKey(key), v.nullable(schema), null);
  return {
    ...stored,
    read() {
      const record = stored.read();
      if (!record && readText(key) !== null) reportProblem({ id: key, text: lost });
      return record;
    },
  };
}
