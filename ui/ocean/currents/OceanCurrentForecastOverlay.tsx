import { memo, useCallback, useMemo } from 'react';
import { compass16 } from '../../../common/compass';
import type { LatLng } from '../../../common/sphere';
import { formatLetters, formatNumber } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import type { MarkLook } from '../../core/map/canvas/CanvasMarks';
import { drawArrow } from '../../core/map/canvas/shapes';
import { GridLayer } from '../../core/map/GridLayer';
import { useRestingView } from '../../core/map/useChartView';
import { hourShown, useShown } from '../../core/session/useShown';
import { fetchForecastAround } from '../../weather/areas/useForecastAreas';
import { useWeatherAt } from '../../weather/at/useWeatherAt';
import type { Known } from '../../weather/at/weatherAt';
import type { Current } from '../../weather/passage/weatherGrid';
import { sources } from '../../weather/texts';
import { currents as texts } from '../texts';
import { currentBand, LEAST_CURRENT_KN } from './seaGrid';
import { useFetched, useSeaGrid } from './useSeaGrid';
import { writeBelow } from './writeBelow';

interface CurrentMark extends LatLng {
  value: Known<Current>;
}

/** Each pan and zoom costs the service's allowance. */
export const SEA_REST_MS = 1000;

const LOOK: MarkLook<CurrentMark> = {
  draw(context, { value: { value } }) {
    const { velocity, direction } = value;
    const { colour } = currentBand(velocity);
    context.save();
    drawArrow(context, {
      towards: direction,
      lengthPx: Math.min(36, 14 + 8 * velocity),
      colour,
      width: Math.min(4, 1.5 + velocity),
    });
    context.restore();
    writeBelow(context, formatNumber(velocity, 1));
  },
  radiusPx: 18,
};

/** The surface currents at the moment shown. */
export const OceanCurrentForecastOverlay = memo(() => {
  const t = useText();
  const view = useRestingView(SEA_REST_MS);
  const { nodes, stepDeg } = useSeaGrid(view);
  const at = useShown(hourShown);
  const weather = useWeatherAt();
  const marks = useMemo(
    () =>
      nodes.flatMap((node) => {
        const { current } = weather(node, at);
        return current && current.value.velocity >= LEAST_CURRENT_KN ? [{ ...node, value: current }] : [];
      }),
    [nodes, weather, at],
  );
  const load = useCallback(
    (signal: AbortSignal) => fetchForecastAround(view, stepDeg, signal),
    [view, stepDeg],
  );
  useFetched(nodes, marks.length > 0, load);
  const tell = useCallback(
    ({ value: { value, source } }: CurrentMark) => {
      const { velocity, direction } = value;
      const { colour, strength } = currentBand(velocity);
      const degrees = Math.round(direction) % 360;
      return [
        `${t(texts.title)} · ${t(sources[source])}`,
        `<b class="scaled" style="--scale: ${colour}">${formatNumber(velocity, 2)} kn</b> → ${formatLetters(compass16(degrees))} ${degrees}°`,
        t(texts[strength]),
      ].join('<br>');
    },
    [t],
  );
  return <GridLayer symbols={marks} look={LOOK} tell={tell} />;
});
