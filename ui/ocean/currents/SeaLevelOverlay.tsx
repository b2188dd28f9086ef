/*
 * Draws the sea level as a disc with a wave and a signed number at each place that useSeaMarks
 * returns. GridLayer gets these marks with LOOK for the painting and levelTooltip for the text.
 * Both take their colour from seaLevelColor, so mark and tooltip agree.
 */
import { memo, useCallback } from 'react';
import { formatNumber, formatWithUnit } from '../../core/i18n/format';
import { type TextLookup, useText } from '../../core/i18n/texts';
import type { MarkLook } from '../../core/map/canvas/CanvasMarks';
import { GridLayer } from '../../core/map/GridLayer';
import { sources } from '../../weather/texts';
import { seaLevel as texts } from '../oceanTexts';
import { useTideTime } from '../tides/useTideHeights';
import { seaLevelColor } from './seaColours';
import { type SeaMark, useSeaMarks } from './useSeaMarks';
import { writeBelowMark } from './writeBelowMark';

type LevelMark = SeaMark<'seaLevel'>;

/**
 * Only the plus is added here, zero included; a negative number brings its own minus.
 */
const signed = (metres: number, decimals: number) =>
  `${metres >= 0 ? '+' : ''}${formatWithUnit(metres, 'm', decimals)}`;

const LOOK: MarkLook<LevelMark> = {
  draw(context, { value: { value } }) {
    const colour = seaLevelColor(value);
    context.beginPath();
    context.arc(0, 0, 12, 0, 2 * Math.PI);
    // Appends an alpha of hex 33, which is 20 %. This needs seaLevelColor to return six-digit hex
    // colours.
    context.fillStyle = `${colour}33`;
    context.fill();
    // A new path, or the stroke would outline the disc too.
    context.beginPath();
    context.moveTo(-8, 0);
    // Canvas y grows downwards, so this half is the crest and the next, from the centre on, is the
    // trough.
    context.quadraticCurveTo(-4, -6, 0, 0);
    context.quadraticCurveTo(4, 6, 8, 0);
    context.strokeStyle = colour;
    context.lineWidth = 2;
    context.stroke();
    writeBelowMark(context, signed(value, 1));
  },
  radiusPx: 16,
};

function levelTooltip({ value: { value, source } }: LevelMark, t: TextLookup): string {
  // The words carry the sign, so the number is absolute: -0.42 reads as 0.42 below.
  const levelText = t(value >= 0 ? texts.above : texts.below, { metres: formatNumber(Math.abs(value), 2) });
  return [
    `${t(texts.title)} · ${t(sources[source])}`,
    `<b class="scaled" style="--scale: ${seaLevelColor(value)}">${levelText}</b>`,
    t(texts.noDepth),
  ].join('<br>');
}

/** Map layer: the sea level above or below its mean at the time shown. It isn't a depth of water. */
export const SeaLevelOverlay = memo(() => {
  const t = useText();
  const { marks } = useSeaMarks('seaLevel', useTideTime());
  const tooltipHtml = useCallback((mark: LevelMark) => levelTooltip(mark, t), [t]);
  return <GridLayer symbols={marks} look={LOOK} tooltipHtml={tooltipHtml} />;
});
