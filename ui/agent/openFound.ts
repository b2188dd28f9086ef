import { selectCatalogRoute, selectDavivu } from '../catalogue/choose';
import { showPlace } from '../core/session/useFlyTo';
import { countryOf } from '../countries/destinations';
import { selectDestination } from '../countries/useDestination';
import { openCommunityPoint, openHarbour } from '../harbours/browse/openPlaces';
import { SEASEEK_POIS } from '../harbours/pilot/seaSeekPois';

const HARBOUR_ZOOM = 12;

const open: Readonly<Record<string, (id: string) => void>> = {
  passage: (id) => selectCatalogRoute(id),
  voyage: selectDavivu,
  country: (id) => {
    const country = countryOf(id);
    if (country) selectDestination(country);
  },
  place: (position) => {
    const [lat = 0, lng = 0] = position.split(',').map(Number);
    showPlace(lat, lng, HARBOUR_ZOOM);
  },
  community: openCommunityPoint,
  harbour: (id) => {
    const harbour = SEASEEK_POIS.find((poi) => poi.id === id);
    if (!harbour) return;
    openHarbour(id);
    showPlace(harbour.lat, harbour.lng, HARBOUR_ZOOM);
  },
};

/** Shows the page that a found text was taken from, and its place on the chart. "country:greece" names one. */
export function openFound(opens: string) {
  const [kind = '', id = ''] = opens.split(/:(.*)/);
  open[kind]?.(id);
}
