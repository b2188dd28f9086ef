/*
 * Makes a symbol of each spot whose sea state yields a decomposition icon and passes the symbols
 * on to SymbolLayer, which draws them.
 */
import { memo, useMemo } from 'react';
import { useText } from '../../core/i18n/texts';
import { SymbolLayer } from './SymbolLayer';
import { swellDecompositionIcon } from './symbols';
import { waveDecompositionTooltip } from './tooltips';
import type { WeatherSpot } from './weatherSpot';

interface SwellDecompositionLayerProps {
  spots: readonly WeatherSpot[];
  /**
   * Passed on as it is. Without it the symbols aren't thinned.
   */
  gridDeg?: number;
}

/** Draws wind waves and swells as separate arrows. */
export const SwellDecompositionLayer = memo(({ spots, gridDeg }: SwellDecompositionLayerProps) => {
  const t = useText();
  const symbols = useMemo(
    () =>
      spots.flatMap((spot) => {
        // Spots without a sea state, or for which no icon results, are dropped.
        const symbol = spot.sea && swellDecompositionIcon(spot.sea);
        const { lat, lng, faded } = spot;
        return symbol ? [{ lat, lng, faded, symbol, tooltip: () => waveDecompositionTooltip(spot, t) }] : [];
      }),
    [spots, t],
  );
  return <SymbolLayer symbols={symbols} gridDeg={gridDeg} />;
});
