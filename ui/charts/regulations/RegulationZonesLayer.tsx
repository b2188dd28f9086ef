/*
 * Draws the regulated zones and the card with their details. Mounting the layer starts loading the
 * file into a store. The zones from there are narrowed to the activities chosen in the legend, and
 * then go to the shared map layer with `TABLE`.
 */
import { memo, useMemo } from 'react';
import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { webAddress } from '../../core/map/markup';
import { PlacesLayer } from '../../core/map/places/PlacesLayer';
import type { PlaceTable } from '../../core/map/places/place';
import { FactRows } from '../../harbours/card/FactRows';
import { PlaceHeader } from '../../harbours/card/PlaceHeader';
import { ACTIVITY_KINDS, usePingRegulationFilter } from './activityKinds';
import { type RegulationZone, shownZones } from './regulationZone';
import { pingRegLegend, ping as texts } from './texts';
import { useIsRegulationDataAvailable, useRegulationZones } from './useRegulationZones';

/** Turns codes into readable text: "ANCHORING_PROHIBITED" becomes "anchoring prohibited". */
const inWords = (codes: string) => codes.replace(/, */g, ', ').replaceAll('_', ' ').toLowerCase();

const TABLE: PlaceTable<RegulationZone> = {
  title: texts.layer,
  kinds: ACTIVITY_KINDS,
  minZoom: 11,
  // Limits the number of places by zoom: 400 at 11.5, 800 from 12, and 1500 from 14.
  atMost: (zoom) => (zoom < 12 ? 400 : zoom < 14 ? 800 : 1500),
  // Unlike above, the limits belong to the smaller size: 16 at zoom 12, 20 at 14, and 24 beyond.
  sizePx: (zoom) => (zoom <= 12 ? 16 : zoom <= 14 ? 20 : 24),
  // Empty parts are left out before joining, so no separator is left over. A temporary zone in
  // Corse might read "anchoring prohibited · Corse · Temporary".
  facts: ({ restriction, sea, temporary }, t) => [
    [inWords(restriction), sea, temporary && t(texts.temporary)].filter(Boolean).join(' · '),
  ],
};

/**
 * Draws the regulations of the French maritime prefects, if this installation has the file with them. It comes from SHOM's service
 * "PING".
 */
export const RegulationZonesLayer = memo(() => {
  useIsRegulationDataAvailable(); // loads the zones
  const zones = useRegulationZones((s) => s.zones);
  const visible = usePingRegulationFilter((s) => s.visible);
  // Filtered here instead of through the layer's `visible`, because a zone with several activities
  // changes its kind with the filter. `shownZones` builds new objects, so the memo keeps them the
  // same until the zones or the filter change.
  const places = useMemo(() => shownZones(zones, visible), [zones, visible]);
  return (
    <PlacesLayer table={TABLE} places={places}>
      {(zone) => <ZoneCard zone={zone} />}
    </PlacesLayer>
  );
});

/**
 * Lists all activities of the zone, including those that are filtered out on the map.
 */
function ZoneCard({ zone }: { zone: RegulationZone }) {
  const t = useText();
  const { summary, restriction, activities, sea, temporary, dateRange, seasonalPeriod, link } = zone;
  const decree = link && webAddress(link);
  return (
    <>
      <PlaceHeader position={zone} />
      {summary && <div className={kit.note}>{summary}</div>}
      <FactRows
        rows={[
          [texts.restriction, inWords(restriction)],
          [texts.activities, activities.map((activity) => t(pingRegLegend[activity])).join(', ')],
          [texts.area, sea],
          [texts.type, temporary && t(texts.temporary)],
          [texts.period, dateRange],
          [texts.season, seasonalPeriod],
        ]}
      />
      {decree && (
        <a href={decree} target="_blank" rel="noreferrer">
          {t(texts.decree)}
        </a>
      )}
      <div className={kit.note}>{t(texts.source)}</div>
    </>
  );
}
