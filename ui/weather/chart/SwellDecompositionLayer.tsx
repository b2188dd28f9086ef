import { memo, useMemo } from 'react';
import { useText } from '../../core/i18n/texts';
import { SymbolLayer } from './SymbolLayer';
import { swellDecompositionIcon } from './symbols';
import { waveDecompositionTooltip } from './tooltips';
import type { WeatherSpot } from './weatherSpot';

/** Wind waves and swells as arrows of their own. */
export const SwellDecompositionLayer = memo(({ spots }: { spots: readonly WeatherSpot[] }) => {
  const t = useText();
  const symbols = useMemo(
    () =>
      spots.flatMap((spot) => {
        const symbol = spot.sea && swellDecompositionIcon(spot.sea);
        const { lat, lng, faded } = spot;
        return symbol ? [{ lat, lng, faded, symbol, tooltip: () => waveDecompositionTooltip(spot, t) }] : [];
      }),
    [spots, t],
  );
  return <SymbolLayer symbols={symbols} />;
});
