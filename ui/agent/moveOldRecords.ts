import * as v from 'valibot';
import { loadOnce } from '../core/loadOnce';
import { kvGet, kvSet } from '../core/store/keyValueStore';
import { changeLogs, readableRecords } from '../core/store/logStore';

/** Where earlier versions kept the agent's records: as lists in the key-value store, without a second copy. */
const OLD_KEYS = { conversations: 'brivanta-agent-conversations', analyses: 'brivanta-analysis-history' };

/** Moves the conversations and analyses of earlier versions to the logs. Only the first call does anything. */
export const moveOldRecords = loadOnce(async () => {
  for (const log of ['conversations', 'analyses'] as const) {
    const list = await kvGet(OLD_KEYS[log]);
    const records = readableRecords(v.looseObject({ id: v.string() }), Array.isArray(list) ? list : []);
    if (records.length === 0) continue;
    const isMoved = await changeLogs(records.map((record) => ({ log, id: record.id, record })));
    if (isMoved) await kvSet(OLD_KEYS[log], null);
  }
});
