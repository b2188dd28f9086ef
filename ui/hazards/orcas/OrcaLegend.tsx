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

/** Legend of the orca reports, which also filters them. */
export function OrcaLegend() {
  const t = useText();
  return (
    <FilterLegend title={orcaLayer.layer} kinds={KINDS} filter={useOrcaKinds()} source={t(texts.from)} />
  );
}
