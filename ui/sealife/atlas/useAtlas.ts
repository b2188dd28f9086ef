import { create } from 'zustand';
import type { Box } from '../../../common/sphere';
import { showTab } from '../../core/session/useSidebar';
import type { FishingSpecies } from '../fishing/fishingModel';
import type { MarineSpecies } from './species';

export type AtlasContext = 'visible' | 'route' | 'drawn' | 'fao' | 'country' | 'anchorage';

interface AtlasStore {
  context: AtlasContext;
  /** Its page is open. */
  species: MarineSpecies | null;
  /** The area of that page, while it is in sight. Its records stand on the chart then. */
  shownIn: Box | null;
}

export const useAtlas = create<AtlasStore>()(() => ({ context: 'visible', species: null, shownIn: null }));

export const openSpecies = (species: MarineSpecies | null) => useAtlas.setState({ species });

export const ATLAS_TAB = 'atlas';

/** From the fishing panel. */
export function openInAtlas({ aphiaID, scientificName }: FishingSpecies) {
  openSpecies({ aphiaID, scientificName, kind: 'fish', occurrenceCount: 0 });
  showTab(ATLAS_TAB);
}
