/*
 * Shows harbour features from the chart objects on the map and gives each one a card. The layer
 * hands the places, the filter's visible kinds and a fixed table of drawing rules to
 * `PlacesLayer`, which calls back for the card's content and for adding a place to the route. The
 * card, the route and the texts about a place share one function for the name, so a feature is
 * called the same in all of them.
 */
import { memo } from 'react';
import type { PortFeatureRecord } from '../../../common/encObjects';
import { contentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { AboutPlace, FirstAboutPlace } from '../../core/map/places/AboutPlace';
import { PlacesLayer } from '../../core/map/places/PlacesLayer';
import type { Place, PlaceTable } from '../../core/map/places/place';
import { useUserRoutes } from '../../planning/routes/useUserRoutes';
import { ObjectCard } from './ObjectCard';
import { areaFacts as texts } from './objectTexts';
import { PORT_KINDS, usePortFacilityFilter } from './portKinds';
import { seasonText } from './season';
import { layers } from './texts';
import { useObjects } from './useChartObjects';

type PortPlace = PortFeatureRecord & Place;

/**
 * Kept outside the component, so that `PlacesLayer` gets the same object in every render.
 */
const TABLE: PlaceTable<PortPlace> = {
  showsRules: true,
  title: layers.ports,
  kinds: PORT_KINDS,
  minZoom: 11,
  // The limits are exclusive: zoom 12.9 allows 400 places, 13 allows 800 and 15 allows 2000.
  atMost: (zoom) => (zoom < 13 ? 400 : zoom < 15 ? 800 : 2000),
  // These limits are inclusive, unlike those of `atMost`: zoom 12 gives 14 px, 12.5 gives 18 px
  // and 14.5 gives 22 px.
  sizePx: (zoom) => (zoom <= 12 ? 14 : zoom <= 14 ? 18 : 22),
  facts: ({ category }, t) => (category ? [t(category)] : []),
};

/** S-57 classes of whole harbours: areas and facilities. The others are parts of harbours, such as quays and cranes. */
const HARBOURS: ReadonlySet<string> = new Set(['HRBARE', 'HRBFAC']);

/**
 * Uses `||`, so an empty name also falls through to the label in the content language, and then to
 * "Port". The default language is looked up afresh at each call.
 */
const nameOf = ({ name, labelEn, labelFr }: PortPlace, language = contentLanguage()) =>
  name || (language === 'fr' ? labelFr : labelEn) || 'Port';

/**
 * Reads the store with `getState`, as this is an event handler and not a hook. The waypoint gets
 * the name as a plain string, in the language of that moment.
 */
const addToRoute = (feature: PortPlace) =>
  useUserRoutes.getState().addNamedWaypoint(nameOf(feature), feature.lat, feature.lng);

/** Draws the harbour features of the sailor's ENC cells: berths, cranes, pilots and the like. */
export const PortFeaturesLayer = memo(() => {
  const places = useObjects('portFeatures');
  const visible = usePortFacilityFilter((s) => s.visible);
  return (
    <PlacesLayer table={TABLE} places={places} visible={visible} addToRoute={addToRoute}>
      {(feature) => <PortCard feature={feature} />}
    </PlacesLayer>
  );
});

function PortCard({ feature }: { feature: PortPlace }) {
  const t = useText();
  const { lat, lng, kind, category, pilotDistrict, comChannel, season } = feature;
  // Only the two whole-harbour classes count as a port here: HRBFAC gives "port", and a class
  // outside the set gives "other". `as const` keeps these as literal types instead of widening
  // them to string.
  const cardPlace = { lat, lng, name: nameOf(feature), kind: HARBOURS.has(kind) ? 'port' : 'other' } as const;
  return (
    <>
      <FirstAboutPlace place={cardPlace} />
      <ObjectCard
        object={feature}
        rows={[
          [texts.category, category && t(category)],
          [texts.pilotDistrict, pilotDistrict],
          [texts.vhf, comChannel],
          [texts.season, season && seasonText(season)],
        ]}
      />
      <AboutPlace place={cardPlace} />
    </>
  );
}
