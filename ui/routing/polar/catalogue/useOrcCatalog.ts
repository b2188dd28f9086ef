import { create } from 'zustand';
import { isPageForData } from '../../../../common/reportsFailure';
import { errorMessage, TextError } from '../../../core/i18n/textError';
import type { Message, Text, Values } from '../../../core/i18n/texts';
import { fetchService } from '../../../core/net/rateLimitedFetch';
import { service } from '../../../core/net/services';
import { requestFailures } from '../../../core/net/texts';
import { callWorker } from '../../../core/workerCalls';
import type { Polar } from '../polar';
import type { CatalogCall, OrcCatalog } from './orcCatalogWorker';

const PATH = '/orc-data.json';
const address = () => service('orcCatalog').url + PATH;

/** The file has several megabytes, so a worker parses and stores it. */
const call = callWorker<CatalogCall>(
  'ORC catalogue',
  () => new Worker(new URL('./orcCatalogWorker.ts', import.meta.url), { type: 'module' }),
);

const failure = (text: Text, values?: Values) =>
  new TextError(text, { name: service('orcCatalog').name ?? '', ...values });

interface OrcCatalogStore {
  /** Null while `phase` is `opening`, and if it was never fetched. */
  catalog: OrcCatalog | null;
  /** `opening` while the stored catalogue is read. */
  phase: 'opening' | 'idle' | 'fetching' | 'failed';
  failure: Message;
  /** Reads the stored catalogue. Makes no request. */
  open(): Promise<void>;
  fetchOrcCatalog(): Promise<void>;
}

/** The catalogue of boats with an ORC racing certificate. It is downloaded when the sailor asks for it. */
export const useOrcCatalog = create<OrcCatalogStore>()((set, get) => ({
  catalog: null,
  phase: 'opening',
  failure: '',
  async open() {
    if (get().catalog || get().phase === 'fetching') return;
    const catalog = await call<OrcCatalog | null>({ want: 'stored', address: address() }).catch(() => null);
    if (get().phase === 'opening') set({ catalog, phase: 'idle' });
  },
  async fetchOrcCatalog() {
    if (get().phase === 'fetching') return;
    set({ phase: 'fetching' });
    try {
      if (!service('orcCatalog').url) throw failure(requestFailures.noAddress);
      const response = await fetchService('orcCatalog', PATH);
      if (isPageForData(response)) throw failure(requestFailures.unreachable);
      if (!response.ok) throw failure(requestFailures.refused, { reason: `HTTP ${response.status}` });
      const file = await response.arrayBuffer();
      const read: CatalogCall = { want: 'read', address: address(), file, fetchedAt: Date.now() };
      const catalog = await call<OrcCatalog>(read).catch(() => null);
      if (!catalog?.entries.length) throw failure(requestFailures.unusable);
      set({ catalog, phase: 'idle' });
    } catch (error) {
      set({ phase: 'failed', failure: errorMessage(error) });
    }
  },
}));

/** The polar of a boat by its index in the file; null if its record is incomplete. */
export const orcPolar = (index: number): Promise<Polar | null> =>
  call<Polar | null>({ want: 'boat', address: address(), index }).catch(() => null);
