/*
 * Takes the wreck places from the chart object store and hands them to PlacesLayer, together with
 * a table of symbols, limits by zoom and a short line of facts. For a single place, PlacesLayer
 * gets a card with the details.
 */
import { memo } from 'react';
import type { WreckRecord } from '../../../common/encObjects';
import { formatNumber } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { PlacesLayer } from '../../core/map/places/PlacesLayer';
import type { Place, PlaceTable } from '../../core/map/places/place';
import { Rock, Warning, Wreck } from '../pictograms';
import { metres, ObjectCard } from './ObjectCard';
import { wrecks as texts } from './objectTexts';
import { layers } from './texts';
import { useObjects } from './useChartObjects';

type WreckPlace = WreckRecord & Place;

/**
 * The kind of a place is the record's type, set by dangerPlaces, and that is the name an entry in
 * kinds has to carry.
 */
const TABLE: PlaceTable<WreckPlace> = {
  showsRules: true,
  title: layers.wrecks,
  kinds: {
    wreck: { label: texts.wreck, colour: '#ef4444', icon: Wreck, isPicture: true },
    obstruction: { label: texts.obstruction, colour: '#f59e0b', icon: Warning, isPicture: true },
    rock: { label: texts.rock, colour: '#f59e0b', icon: Rock, isPicture: true },
  },
  minZoom: 11,
  // The limits change at the whole zoom, the sizes just above it: zoom 12 allows 800 at 18 px, and
  // zoom 14 allows 2000 at 22 px.
  atMost: (zoom) => (zoom < 12 ? 300 : zoom < 14 ? 800 : 2000),
  sizePx: (zoom) => (zoom <= 11 ? 14 : zoom <= 12 ? 18 : zoom <= 14 ? 22 : 26),
  // Depth is compared with undefined, so a depth of 0 still appears as a figure. Without a type,
  // the separator disappears too.
  facts: ({ depth, type_obj }, t) => [
    [depth === undefined ? t(texts.depthUnknown) : `${formatNumber(depth)} m`, type_obj && t(type_obj)]
      .filter(Boolean)
      .join(' · '),
  ],
};

/** Draws the wrecks, rocks and obstructions of the sailor's ENC cells. */
export const WrecksLayer = memo(() => {
  const places = useObjects('wrecks');
  return (
    <PlacesLayer table={TABLE} places={places}>
      {(wreck) => <WreckCard wreck={wreck} />}
    </PlacesLayer>
  );
});

function WreckCard({ wreck }: { wreck: WreckPlace }) {
  const t = useText();
  // Only the depth has a fallback, '--'. Codes are translated only if present.
  const { depth, depthQuality, posAccuracy, type_obj, description } = wreck;
  return (
    <ObjectCard
      object={wreck}
      rows={[
        [texts.depth, metres(depth) || '--'],
        [texts.depthQuality, depthQuality && t(depthQuality)],
        [texts.posAccuracy, metres(posAccuracy)],
        [texts.type, type_obj && t(type_obj)],
        [texts.state, description && t(description)],
      ]}
    />
  );
}
