import { memo, useMemo } from 'react';
import type { RegulatedAreaRecord } from '../../../common/encObjects';
import { useText } from '../../core/i18n/texts';
import { PlacesLayer } from '../../core/map/places/PlacesLayer';
import type { Place, PlaceTable } from '../../core/map/places/place';
import { useOverlays } from '../../core/session/overlays';
import { metres, ObjectCard } from './ObjectCard';
import { areaFacts as texts } from './objectTexts';
import { REGULATION_KINDS, useRegulationAreaFilter } from './regulationKinds';
import { rankOf } from './rulesAt';
import { seasonText } from './season';
import { layers } from './texts';
import { useObjects } from './useChartObjects';

type RegulatedPlace = RegulatedAreaRecord & Place;

const TABLE: PlaceTable<RegulatedPlace> = {
  title: layers.regulation,
  kinds: REGULATION_KINDS,
  minZoom: 10,
  showsRules: true,
  overlapOrder: rankOf,
  atMost: (zoom) => (zoom < 11 ? 200 : zoom < 13 ? 600 : 1500),
  sizePx: (zoom) => (zoom <= 11 ? 14 : zoom <= 12 ? 18 : zoom <= 14 ? 22 : 26),
  facts: ({ restrictions = [] }, t) => restrictions.map((restriction) => t(restriction)),
};

/** Draws only outlines. Used while ENC charts are shown, which fill these areas: a second fill would hide the depth colours. */
const OUTLINED: PlaceTable<RegulatedPlace> = {
  ...TABLE,
  kinds: Object.fromEntries(
    Object.entries(REGULATION_KINDS).map(([id, kind]) => [id, { ...kind, fillOpacity: 0 }]),
  ),
};

/** Areas without a row of their own in the legend, such as traffic lanes, are drawn like restricted areas. */
const OTHER_KIND: keyof typeof REGULATION_KINDS = 'RESARE';

/** Draws the regulated areas of the sailor's ENC cells, such as restricted areas, fairways and anchorages. */
export const RegulatedAreasLayer = memo(() => {
  const areas = useObjects('regulatedAreas');
  const places = useMemo(
    () => areas.map((area) => (area.kind in REGULATION_KINDS ? area : { ...area, kind: OTHER_KIND })),
    [areas],
  );
  const visible = useRegulationAreaFilter((s) => s.visible);
  const showsCells = useOverlays((s) => s.showENC);
  return (
    <PlacesLayer table={showsCells ? OUTLINED : TABLE} places={places} visible={visible}>
      {(area) => <RegulatedCard area={area} />}
    </PlacesLayer>
  );
});

function RegulatedCard({ area }: { area: RegulatedPlace }) {
  const t = useText();
  const { category, restrictions = [], traffic, orient, depth, season } = area;
  return (
    <ObjectCard
      object={area}
      rows={[
        [texts.restrictions, restrictions.map((restriction) => t(restriction)).join(', ')],
        [texts.category, category && t(category)],
        [texts.traffic, traffic && t(traffic)],
        [texts.orientation, orient !== undefined && `${orient}°`],
        [texts.depth, metres(depth)],
        [texts.season, season && seasonText(season)],
      ]}
    />
  );
}
