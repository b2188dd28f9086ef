import { create } from 'zustand';
import type { Box } from '../../../common/sphere';
import { showTab } from '../../core/session/useSidebar';
import type { FishingSpecies } from '../fishing/fishingModel';
import type { MarineSpecies } from './species';

/** The waters whose species are listed, such as those visible on the chart, or those along the route. */
export type AtlasContext = 'visible' | 'route' | 'drawn' | 'fao' | 'country' | 'anchorage';

interface AtlasStore {
  context: AtlasContext;
  /** The species whose page is open. */
  species: MarineSpecies | null;
  /** The area for which the species' page shows records. Null while the page isn't visible: the chart then hides them, too. */
  shownBox: Box | null;
}

/** What the species atlas shows. */
export const useAtlas = create<AtlasStore>()(() => ({ context: 'visible', species: null, shownBox: null }));

export const openSpecies = (species: MarineSpecies | null) => useAtlas.setState({ species });

export const ATLAS_TAB = 'atlas';

/** Opens the page of a species of the fishing panel. */
export function openInAtlas({ aphiaID, scientificName }: FishingSpecies) {
  openSpecies({ aphiaID, scientificName, kind: 'fish', occurrenceCount: 0 });
  showTab(ATLAS_TAB);
}
