import { create } from 'zustand';
import { showPlace } from '../core/session/useFlyTo';
import { showTab } from '../core/session/useSidebar';
import type { CountryGuide, PortOfEntry } from './destinations';

interface OpenCountry {
  /** Id of the country whose page is open; null while the list is shown. */
  id: string | null;
  /** The port whose climate and webcams are shown; null means the country's first one. */
  port: PortOfEntry | null;
}

/** What is open in the tabs "Countries" and "Formalities": a country's page, or the list. */
export const useOpenCountry = create<OpenCountry>()(() => ({ id: null, port: null }));

export const closeCountry = () => useOpenCountry.setState({ id: null, port: null });

/** Opens a country's page in place of the list. */
export const openCountry = (id: string, port: PortOfEntry | null = null) =>
  useOpenCountry.setState({ id, port });

export const COUNTRIES_TAB = 'destinations/poi/countries';
const PORT_ZOOM = 12;

/** Chooses a port of the open country and shows it on the chart. */
export function flyToPort(port: PortOfEntry) {
  useOpenCountry.setState({ port });
  showPlace(port.lat, port.lng, PORT_ZOOM);
}

/** Opens a country's page from another view: switches to its tab and shows the port on the chart. */
export function selectDestination({ id, portsOfEntry }: CountryGuide, port = portsOfEntry[0] ?? null) {
  openCountry(id, port);
  showTab(COUNTRIES_TAB);
  if (port) flyToPort(port);
}
