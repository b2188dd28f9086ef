import { useText } from '../../core/i18n/texts';
import { FilterLegend } from '../../core/map/places/FilterLegend';
import { AREA_KINDS, useProtectedAreaCategories } from './areaKinds';
import { amp, ampLegend } from './texts';

/** The legend of the marine protected areas (in French "AMP"), which also filters them. */
export function AmpLegend() {
  const t = useText();
  const filter = useProtectedAreaCategories();
  return (
    <FilterLegend
      title={ampLegend.title}
      kinds={AREA_KINDS}
      filter={filter}
      source={`${t(amp.onlyFrance)} · ${t(amp.source)}`}
    />
  );
}
