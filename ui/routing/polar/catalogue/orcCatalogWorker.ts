import { storedResponse, storeResponse } from '../../../core/net/responseStore';
import { serveCalls } from '../../../core/workerCalls';
import type { Polar } from '../polar';
import {
  type OrcCatalogEntry,
  type OrcRecord,
  orcCatalogEntries,
  orcEntryToPolar,
  readOrcRecords,
} from './orcCatalog';

/** The boats with an ORC racing certificate, from which the sailor can take a polar. */
export interface OrcCatalog {
  entries: readonly OrcCatalogEntry[];
  fetchedAt: number;
}

/**
 * A request from the page to the worker: `stored` for the catalogue on this computer, `read` for a new file, `boat` for
 * one polar. The file is stored under its `address`.
 */
export type CatalogCall =
  | { want: 'stored'; address: string }
  | { want: 'read'; address: string; file: ArrayBuffer; fetchedAt: number }
  | { want: 'boat'; address: string; index: number };

/**
 * Time for which the catalogue is stored. It stays usable for years, because new certificates come only once a year.
 */
const KEPT_DAYS = 3650;

/** The records of the open catalogue. Only one is open at a time. */
let records: (OrcRecord | null)[] | null = null;

async function readStored(address: string): Promise<OrcCatalog | null> {
  const stored = await storedResponse(address, 0); // 0: only a response to this very address
  if (!stored) return null;
  records = readOrcRecords(stored.text);
  return { entries: orcCatalogEntries(records), fetchedAt: stored.fetchedAt };
}

serveCalls(async (call: CatalogCall): Promise<OrcCatalog | Polar | null> => {
  if (call.want === 'stored') return readStored(call.address);
  if (call.want === 'boat') {
    if (!records) await readStored(call.address);
    const record = records?.[call.index];
    return record ? orcEntryToPolar(record) : null;
  }
  const { address, file, fetchedAt } = call;
  const text = new TextDecoder().decode(file);
  const newRecords = readOrcRecords(text);
  const entries = orcCatalogEntries(newRecords);
  // An empty file doesn't replace the open catalogue.
  if (entries.length > 0) {
    records = newRecords;
    await storeResponse(address, { text, fetchedAt }, KEPT_DAYS).catch(() => {});
  }
  return { entries, fetchedAt };
});
