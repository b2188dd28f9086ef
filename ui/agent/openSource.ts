import { selectCatalogRoute, selectDavivu } from '../catalogue/selectCatalogRoute';
import { showPlace } from '../core/session/useFlyTo';
import { showTab } from '../core/session/useSidebar';
import { countryOf } from '../countries/destinations';
import { selectDestination } from '../countries/useOpenCountry';
import { openCommunityPoint, openHarbour } from '../harbours/browse/openPlaces';
import { currentPoiId, SEASEEK_POIS } from '../harbours/pilot/seaSeekPois';

const HARBOUR_ZOOM = 12;

const openers: Readonly<Record<string, (id: string) => void>> = {
  passage: (id) => selectCatalogRoute(id),
  voyage: selectDavivu, // a "davivu" is a voyage of the catalogue, made of passages
  country: (id) => {
    const country = countryOf(id);
    if (country) selectDestination(country);
  },
  place: (position) => {
    const [lat = 0, lng = 0] = position.split(',').map(Number);
    showPlace(lat, lng, HARBOUR_ZOOM);
  },
  tab: showTab,
  community: openCommunityPoint,
  harbour: (id) => {
    // a place of SeaSeek, the built-in pilot guide
    const harbour = SEASEEK_POIS.find((poi) => poi.id === currentPoiId(id));
    if (!harbour) return;
    openHarbour(id);
    showPlace(harbour.lat, harbour.lng, HARBOUR_ZOOM);
  },
};

/** Shows what a source of an answer is about, in the sidebar or on the chart. `source` is kind and id: "country:greece". */
export function openSource(source: string) {
  const [kind = '', id = ''] = source.split(/:(.*)/);
  openers[kind]?.(id);
}
