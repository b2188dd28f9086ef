import { useText } from '../../core/i18n/texts';
import { FilterLegend } from '../../core/map/places/FilterLegend';
import { orcaLayer } from '../texts';
import { ORCA_KINDS, useOrcaKinds } from './orcaKinds';
import { orcas as texts } from './orcaTexts';

const KINDS = Object.fromEntries(
  Object.entries(ORCA_KINDS).map(([kind, { label, colour }]) => [
    kind,
    { label, colour, sign: 'circle' as const },
  ]),
);

/** Chooses which reports of orcas are shown. */
export function OrcaLegend() {
  const t = useText();
  return (
    <FilterLegend title={orcaLayer.layer} kinds={KINDS} filter={useOrcaKinds()} source={t(texts.from)} />
  );
}
