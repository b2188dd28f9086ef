import { create } from 'zustand';
import { showPlace } from '../core/session/useFlyTo';
import { showTab } from '../core/session/useSidebar';
import type { CountryGuide, PortOfEntry } from './destinations';

interface Destination {
  /** Of the country whose page is open. */
  id: string | null;
  /** The port that its climate is told for; the first one until another is chosen. */
  port: PortOfEntry | null;
}

export const useDestination = create<Destination>()(() => ({ id: null, port: null }));

export const closeCountry = () => useDestination.setState({ id: null, port: null });

/** Opens a country's page where its list stands. */
export const openCountry = (id: string, port: PortOfEntry | null = null) =>
  useDestination.setState({ id, port });

export const COUNTRIES_TAB = 'destinations/poi/countries';
const PORT_ZOOM = 12;

export function flyToPort(port: PortOfEntry) {
  useDestination.setState({ port });
  showPlace(port.lat, port.lng, PORT_ZOOM);
}

/** For a country that was chosen elsewhere: shows its page in the sidebar, and its first port on the chart. */
export function selectDestination({ id, portsOfEntry }: CountryGuide, port = portsOfEntry[0] ?? null) {
  openCountry(id, port);
  showTab(COUNTRIES_TAB);
  if (port) flyToPort(port);
}
