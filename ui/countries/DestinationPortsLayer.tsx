/*
 * Turns the ports of entry of all destinations into marks for the shared `PlacesLayer`, coloured
 * by region. The open country in the `useOpenCountry` store decides which marks get the larger
 * dot. Data also flows back: opening a port's popup writes its country and port to that store,
 * which rebuilds the marks and shows the country's tab.
 */
import { memo, useEffect, useMemo } from 'react';
import { useContentLanguage } from '../core/i18n/language';
import kit from '../core/kit/kit.module.css';
import { PlacesLayer } from '../core/map/places/PlacesLayer';
import type { Place, PlaceKind, PlaceTable } from '../core/map/places/place';
import { showTab } from '../core/session/useSidebar';
import { addPortToRoute } from './addPortToRoute';
import { page as texts } from './countryTexts';
import { type CountryGuide, countryName, DESTINATIONS, type PortOfEntry, portName } from './destinations';
import { Photos } from './Photos';
import { DESTINATION_REGIONS } from './regions';
import { COUNTRIES_TAB, openCountry, useOpenCountry } from './useOpenCountry';

/**
 * Carries the country and port along with the mark, so that the popup and the route button needn't
 * look them up from the id.
 */
interface PortMark extends Place {
  country: CountryGuide;
  port: PortOfEntry;
}

/** Returns an icon: a dot in a square of 24 units. */
const dot = (radius: number, opacity: number) => () => (
  <svg viewBox="0 0 24 24" aria-hidden="true">
    <circle cx="12" cy="12" r={radius} fill="currentColor" fillOpacity={opacity} stroke="#0a1628" />
  </svg>
);
/**
 * Both dots are drawn in the same 24-unit square, so the chosen one grows within it: 22 units
 * across instead of 14. Radius 11 plus half the stroke still fits the half-width of 12.
 */
const PortDot = dot(7, 0.65);
const ChosenPortDot = dot(11, 1);

const CHOSEN = 'chosen';
/**
 * Makes two kinds for each region, one under the region's id and one under the id followed by "
 * chosen". The `kind` of a mark below must be spelled in the same way to find its entry.
 */
const kinds = Object.entries(DESTINATION_REGIONS).flatMap(([id, { color }]): [string, PlaceKind][] => {
  const kind = { label: texts.portOfEntry, colour: color, isPicture: true };
  return [
    [id, { ...kind, icon: PortDot }],
    [`${id} ${CHOSEN}`, { ...kind, icon: ChosenPortDot }],
  ];
});

/**
 * The part that doesn't depend on the language; the component adds `facts`, which does.
 */
const TABLE: PlaceTable<PortMark> = {
  title: texts.portsOfEntry,
  kinds: Object.fromEntries(kinds),
  sizePx: () => 14,
};

/** Map layer: the ports of entry of all countries, with larger dots for the country whose page is open. */
export const DestinationPortsLayer = memo(() => {
  const language = useContentLanguage();
  const chosenCountryId = useOpenCountry((s) => s.id);
  const table = useMemo(
    (): PlaceTable<PortMark> => ({ ...TABLE, facts: ({ country }) => [countryName(country, language)] }),
    [language],
  );
  const marks = useMemo(
    () =>
      DESTINATIONS.flatMap((country) =>
        country.portsOfEntry.map((port): PortMark => {
          // Compares countries, not ports, so choosing one port enlarges the dots of its whole
          // country.
          const isChosen = country.id === chosenCountryId;
          // The order matters: `name` replaces the port's own name with the one for the language.
          // The id is built from the port's own name, so it stays the same when the language
          // changes.
          return {
            ...port,
            name: portName(country, port, language),
            id: `${country.id} ${port.name}`,
            kind: isChosen ? `${country.region} ${CHOSEN}` : country.region,
            rank: isChosen ? 1 : 0,
            country,
            port,
          };
        }),
      ),
    [chosenCountryId, language],
  );
  return (
    <PlacesLayer
      table={table}
      places={marks}
      addToRoute={({ country, port }) => addPortToRoute(country, port)}
    >
      {(mark) => <PortCard mark={mark} />}
    </PlacesLayer>
  );
});

/** The popup of a port. Also opens the country's page in the sidebar. */
function PortCard({ mark: { country, port } }: { mark: PortMark }) {
  const language = useContentLanguage();
  // Runs when the popup appears and again if it is reused for another port.
  useEffect(() => {
    openCountry(country.id, port);
    showTab(COUNTRIES_TAB);
  }, [country, port]);
  return (
    <>
      <div className={kit.note}>{countryName(country, language)}</div>
      <Photos countryId={country.id} port={port.name} name={portName(country, port, language)} />
    </>
  );
}
