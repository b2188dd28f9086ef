import { create } from 'zustand';
import { type Climatology, loadClimatology } from './climatology';

/** The climatology, the mean winds of each month, for synchronous code. Null until `ensureClimatologyLoaded` has loaded it. */
export const useClimatology = create<{ climatology: Climatology | null }>()(() => ({ climatology: null }));

export async function ensureClimatologyLoaded(): Promise<void> {
  if (!useClimatology.getState().climatology)
    useClimatology.setState({ climatology: await loadClimatology() });
}
