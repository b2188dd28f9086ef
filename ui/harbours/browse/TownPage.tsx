import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { AboutPlace } from '../../core/map/places/AboutPlace';
import { useUserRoutes } from '../../planning/routes/useUserRoutes';
import { countryWithRegion } from '../card/countryNames';
import { PlaceHeader } from '../card/PlaceHeader';
import { place as texts } from '../harbourTexts';
import type { PilotPlace } from '../pilot/pilotPlaces';
import { POI_KINDS } from '../pilot/poiKinds';
import { closePlace, openHarbour, type Town } from './openPlaces';
import { PlacePage } from './PlacePage';

const TOWN = { town: { ...POI_KINDS.poi, label: texts.town } };

interface TownPageProps {
  town: Town;
  /** The built-in harbours, of which those nearby are listed. */
  harbours: readonly PilotPlace[];
  /** Switch key of the chart layer that draws them. */
  layer: string;
}

/** The page of a town on the coast that the search has found. It has what a harbour's page has, as far as it is known. */
export function TownPage({ town, harbours, layer }: TownPageProps) {
  const t = useText();
  const language = useContentLanguage();
  const { name, lat, lng, country, region } = town;
  const cardPlace = { name, lat, lng, country, kind: 'other' } as const;
  return (
    <PlacePage
      place={{ id: 'town', kind: 'town', name, lat, lng }}
      cardPlace={cardPlace}
      places={harbours}
      kinds={{ ...POI_KINDS, ...TOWN }}
      layer={layer}
      onBack={() => closePlace('harbour')}
      onOpen={openHarbour}
      addToRoute={() => useUserRoutes.getState().addNamedWaypoint(name, lat, lng, true)}
    >
      <PlaceHeader position={town}>{countryWithRegion(country, region, language)}</PlaceHeader>
      <div className={kit.note}>{t(texts.townOnly)}</div>
      <AboutPlace place={cardPlace} />
    </PlacePage>
  );
}
