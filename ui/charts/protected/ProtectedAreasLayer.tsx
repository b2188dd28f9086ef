/*
 * Fetches the marine protected areas with one query and hands them to the shared map layer, which
 * draws them according to `TABLE`. The answer is parsed with the `ProtectedAreas` schema, so the
 * layer and its card work with typed areas. The visible categories come from the same store that
 * the legend changes, so filtering needs no new query.
 */
import { memo } from 'react';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { webAddress } from '../../core/map/markup';
import { PlacesLayer } from '../../core/map/places/PlacesLayer';
import type { PlaceTable } from '../../core/map/places/place';
import { useAnswer } from '../../core/net/useAnswer';
import { FactRows } from '../../harbours/card/FactRows';
import { AREA_KINDS, useProtectedAreaCategories } from './areaKinds';
import { PROTECTED_AREAS_QUERY, type ProtectedAreaFeature, ProtectedAreas } from './protectedArea';
import { amp as texts } from './texts';

/**
 * Minimum zoom 7 is also written out in the layer's `zoomHint` text, so change both together.
 */
const TABLE: PlaceTable<ProtectedAreaFeature> = {
  title: texts.layer,
  kinds: AREA_KINDS,
  minZoom: 7,
  facts: ({ designation }) => [designation],
};

/**
 * A constant, so that the layer gets the same empty list at each render until the answer is ready.
 */
const NONE: readonly ProtectedAreaFeature[] = [];

/** Draws the marine protected areas of France. */
export const ProtectedAreasLayer = memo(() => {
  const answer = useAnswer('protectedAreas', PROTECTED_AREAS_QUERY, ProtectedAreas);
  const visible = useProtectedAreaCategories((s) => s.visible);
  return (
    <PlacesLayer table={TABLE} places={answer.phase === 'ready' ? answer.value : NONE} visible={visible}>
      {(area) => <AreaCard area={area} />}
    </PlacesLayer>
  );
});

/**
 * Shows the facts of one area. Unknown values are null, and a surface of 0 was already parsed as
 * null, so `&&` can't yield a bare 0. In English, 3428.6 is shown as "3,430 km²".
 */
function AreaCard({ area }: { area: ProtectedAreaFeature }) {
  const t = useText();
  const language = useContentLanguage();
  const { designation, status, year, surfaceKm2, iucnCategory, sublocation, url } = area;
  const page = url && webAddress(url);
  return (
    <>
      <FactRows
        rows={[
          [texts.designation, designation],
          [texts.status, status],
          [texts.year, year],
          [
            texts.surface,
            surfaceKm2 && `${surfaceKm2.toLocaleString(language, { maximumSignificantDigits: 3 })} km²`,
          ],
          [texts.iucn, iucnCategory],
          [texts.location, sublocation],
        ]}
      />
      {page && (
        <a href={page} target="_blank" rel="noreferrer">
          {t(texts.moreInfo)}
        </a>
      )}
      <div className={kit.note}>{t(texts.source)}</div>
    </>
  );
}
