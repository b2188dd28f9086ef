import { storeAnswer, storedAnswer } from '../../../core/net/answerStore';
import { answerCalls } from '../../../core/workerCalls';
import type { Polar } from '../polar';
import {
  type OrcCatalogEntry,
  type OrcRecord,
  orcCatalogEntries,
  orcEntryToPolar,
  readOrcRecords,
} from './orcCatalog';

export interface OrcCatalog {
  entries: readonly OrcCatalogEntry[];
  fetchedAt: number;
}

/** `address` is the file's, under which it is stored. */
export type CatalogCall =
  | { want: 'stored'; address: string }
  | { want: 'read'; address: string; file: ArrayBuffer; fetchedAt: number }
  | { want: 'boat'; address: string; index: number };

/** Boats change once a year. */
const KEPT_DAYS = 3650;

let records: (OrcRecord | null)[] | null = null;

async function readStored(address: string): Promise<OrcCatalog | null> {
  const stored = await storedAnswer(address, 0);
  if (!stored) return null;
  records = readOrcRecords(stored.text);
  return { entries: orcCatalogEntries(records), fetchedAt: stored.fetchedAt };
}

answerCalls(async (call: CatalogCall): Promise<OrcCatalog | Polar | null> => {
  if (call.want === 'stored') return readStored(call.address);
  if (call.want === 'boat') {
    if (!records) await readStored(call.address);
    const record = records?.[call.index];
    return record ? orcEntryToPolar(record) : null;
  }
  const { address, file, fetchedAt } = call;
  const text = new TextDecoder().decode(file);
  const read = readOrcRecords(text);
  const entries = orcCatalogEntries(read);
  if (entries.length > 0) {
    records = read; // the former list stays open otherwise
    await storeAnswer(address, { text, fetchedAt }, KEPT_DAYS).catch(() => {});
  }
  return { entries, fetchedAt };
});
