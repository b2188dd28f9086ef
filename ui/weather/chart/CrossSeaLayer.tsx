/*
 * Turns weather spots into two layers that share one list of points: a heatmap of the crossing
 * angle, and warning signs on those points whose risk is high. The heatmap gets all the points,
 * the signs are thinned by the grid step.
 */
import { memo, useMemo } from 'react';
import { type TextLookup, useText } from '../../core/i18n/texts';
import { crossSeaOf, isCrossSeaKnown } from '../crossSea';
import { waveDecompositionLabels as labels } from '../seaState';
import { HeatmapLayer } from './HeatmapLayer';
import { SymbolLayer } from './SymbolLayer';
import type { WeatherSpot } from './weatherSpot';

const WARNING_SIGN =
  '<svg class="cross-sea-warning" viewBox="0 0 20 20"><path d="M10 2.5 18.5 17.5h-17z"/><path d="M10 8v4m0 2.5v.5"/></svg>';

interface CrossSeaLayerProps {
  spots: readonly WeatherSpot[];
  /** Distance between the spots. */
  stepDeg: number;
  /** How far a spot's colour reaches. */
  reachDeg: number;
}

/** Colours for the angle between swell and wind waves, with a warning sign where that is dangerous. */
export const CrossSeaLayer = memo(({ spots, stepDeg, reachDeg }: CrossSeaLayerProps) => {
  const t = useText();
  const points = useMemo(
    () =>
      spots.flatMap(({ lat, lng, sea, crossSea }) => {
        // A spot may bring its own crossSea, which takes precedence. Otherwise it is worked out
        // from the sea state, and a spot where that isn't possible is left out instead of being
        // painted as angle 0.
        if (!sea || !(crossSea || isCrossSeaKnown(sea))) return [];
        const { angle, risk } = crossSea ?? crossSeaOf(sea);
        return [{ lat, lng, value: angle, risk }];
      }),
    [spots],
  );
  const warnings = useMemo(
    () =>
      points
        .filter(({ risk }) => risk === 'high')
        .map(({ lat, lng, value }) => ({
          lat,
          lng,
          symbol: { html: WARNING_SIGN, width: 20, height: 20 },
          // Built when the pointer reaches the sign, not for every sign in advance.
          tooltip: () => warningHtml(value, t),
        })),
    [points, t],
  );
  return (
    <>
      <HeatmapLayer type="crossSea" points={points} reachDeg={reachDeg} opacity={0.45} />
      <SymbolLayer symbols={warnings} gridDeg={stepDeg} />
    </>
  );
});

const warningHtml = (angle: number, t: TextLookup) =>
  `<b>${t(labels.crossSea)} ${angle}° — ${t(labels.highRisk)}</b><br>${t(labels.crossSeaDesc)}`;
