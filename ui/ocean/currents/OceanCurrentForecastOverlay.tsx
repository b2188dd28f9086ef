/*
 * Draws the currents that useSeaMarks finds for the view as arrows with their speed. The marks
 * pass a filter for the minimum speed, then go to GridLayer with LOOK, which paints one mark, and
 * with a function for the tooltip. Arrow and tooltip take their colour from currentBand, so they
 * agree.
 */
import { memo, useCallback, useMemo } from 'react';
import { arrowTowards, compass16 } from '../../../common/compass';
import { formatLetters, formatNumber } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import type { MarkLook } from '../../core/map/canvas/CanvasMarks';
import { drawArrow } from '../../core/map/canvas/shapes';
import { GridLayer } from '../../core/map/GridLayer';
import { sources } from '../../weather/texts';
import { currents as texts } from '../oceanTexts';
import { useTideTime } from '../tides/useTideHeights';
import { currentBand, MIN_CURRENT_KN } from './seaColours';
import { type SeaMark, useSeaMarks } from './useSeaMarks';
import { writeBelowMark } from './writeBelowMark';

type CurrentMark = SeaMark<'current'>;

const LOOK: MarkLook<CurrentMark> = {
  // The outer value pairs the current with its source; the inner one is the current itself.
  draw(context, { value: { value } }) {
    const { velocity, direction } = value;
    const { colour } = currentBand(velocity);
    // Saved and restored around the arrow, so that no canvas state set for it carries over to the
    // number.
    context.save();
    // Both sizes grow with speed up to a cap: 1 kt gives 22 px by 2.5 px. The width stops growing
    // at 2.5 kts, the length at 2.75 kts.
    drawArrow(context, {
      towards: direction,
      lengthPx: Math.min(36, 14 + 8 * velocity),
      colour,
      width: Math.min(4, 1.5 + velocity),
    });
    context.restore();
    writeBelowMark(context, formatNumber(velocity, 1));
  },
  radiusPx: 18,
};

/** Map layer: arrows for the surface currents at the time shown. */
export const OceanCurrentForecastOverlay = memo(() => {
  const t = useText();
  const { marks: allMarks } = useSeaMarks('current', useTideTime());
  const marks = useMemo(
    () => allMarks.filter(({ value }) => value.value.velocity >= MIN_CURRENT_KN),
    [allMarks],
  );
  const tooltipHtml = useCallback(
    ({ value: { value, source } }: CurrentMark) => {
      const { velocity, direction } = value;
      const { colour, strength } = currentBand(velocity);
      // Rounded before the modulo, so 359.7 becomes 0. The arrow sign, the letters and the number
      // share this value.
      const degrees = Math.round(direction) % 360;
      return [
        `${t(texts.title)} · ${t(sources[source])}`,
        `<b class="scaled" style="--scale: ${colour}">${formatNumber(velocity, 2)} kts</b> ${arrowTowards(degrees)} ${formatLetters(compass16(degrees))} ${degrees}°`,
        t(texts[strength]),
      ].join('<br>');
    },
    [t],
  );
  return <GridLayer symbols={marks} look={LOOK} tooltipHtml={tooltipHtml} />;
});
