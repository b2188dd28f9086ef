/*
 * Draws the region or places of the index that the `useClimateZone` store holds, and nothing while
 * it holds none. `climateZonePlaces` turns the phase of the index into a kind, and the table here
 * turns that kind into colour, icon and label. The box of a place explains the phase and what the
 * index means.
 */
import { ChevronsDown, ChevronsUp, Equal, ThermometerSnowflake, ThermometerSun } from 'lucide-react';
import { useEffect, useMemo } from 'react';
import { useText } from '../../core/i18n/texts';
import { PlacesLayer } from '../../core/map/places/PlacesLayer';
import type { PlaceTable } from '../../core/map/places/place';
import { indicesLayer } from '../texts';
import { type ClimateZonePlace, climateZonePlaces, useClimateZone } from './climateZone';
import { phaseText } from './indexTexts';
import { indices as texts } from './indicesTexts';

/**
 * The keys must match the kinds from `climateZonePlaces`. ENSO's area uses `warm` and `cool`,
 * NAO's two points use `high` and `low`, and both share `usual`.
 */
const TABLE: PlaceTable<ClimateZonePlace> = {
  title: indicesLayer.layer,
  kinds: {
    warm: { label: texts.warm, colour: '#dc2626', fillOpacity: 0.3, dash: [6, 4], icon: ThermometerSun },
    cool: {
      label: texts.cool,
      colour: '#0284c7',
      fillOpacity: 0.3,
      dash: [6, 4],
      icon: ThermometerSnowflake,
    },
    usual: {
      label: texts.usual,
      colour: '#94a3b8',
      fillOpacity: 0.3,
      dash: [6, 4],
      icon: Equal,
    },
    high: { label: texts.high, colour: '#dc2626', icon: ChevronsUp },
    low: { label: texts.low, colour: '#0284c7', icon: ChevronsDown },
  },
  label: ({ title }, t) => t(title),
};

/** Map layer: the region or places where the chosen index is measured. */
export function ClimateZoneOverlay() {
  const t = useText();
  const shownIndex = useClimateZone((s) => s.shownIndex);
  // Clears the choice when the layer is removed. Otherwise the legend's button would stay pressed
  // with nothing on the chart.
  useEffect(() => () => useClimateZone.setState({ shownIndex: null }), []);
  // `climateZonePlaces` leaves `name` empty because it knows no language. The name is filled in
  // here, and again when `t` changes.
  const places = useMemo(
    () =>
      shownIndex ? climateZonePlaces(shownIndex).map((place) => ({ ...place, name: t(place.title) })) : [],
    [shownIndex, t],
  );
  return (
    shownIndex && (
      <PlacesLayer table={TABLE} places={places}>
        {() => (
          <>
            <b>{t(phaseText(shownIndex))}</b>
            <p>{t(shownIndex.id === 'enso' ? texts.ninoMeaning : texts.naoMeaning)}</p>
          </>
        )}
      </PlacesLayer>
    )
  );
}
