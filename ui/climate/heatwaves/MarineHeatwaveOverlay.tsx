/*
 * Turns the heatwave snapshot into chart cells and event circles, and reports whether the data are
 * loading, missing, current or old. Palette and snapshot come from hooks; the memoized values
 * derived from them go to `GridLayer`, which gets the cells, the events, their look and their
 * tooltips.
 */
import { useMemo } from 'react';
import { DAY_MS } from '../../../common/utcTime';
import { formatCount, formatLatLng, formatNumber } from '../../core/i18n/format';
import { type TextLookup, useText } from '../../core/i18n/texts';
import { useNow } from '../../core/kit/useNow';
import type { MarkLook } from '../../core/map/canvas/CanvasMarks';
import { GridLayer } from '../../core/map/GridLayer';
import type { AnswerState } from '../../core/net/answer';
import { useReportState } from '../../core/net/reportState';
import { cellColour, type HeatwaveColours, MHW_CATEGORY_COLORS } from './heatwaveColours';
import { type HeatwaveEvent, isPastHeatwaves } from './heatwaves';
import { CATEGORY_TEXTS, heatwaves as texts } from './heatwaveTexts';
import { useHeatwaveColours } from './useHeatwaveColours';
import { useHeatwaveSnapshot } from './useHeatwaveSnapshot';

/**
 * The square root makes the circle's area grow with the number of cells, within limits: 100 cells
 * give 7 px, 400 give 14 px, 9 are raised to 6 px and 900 are cut to 16 px.
 */
const radiusOf = ({ cellCount }: HeatwaveEvent) => Math.max(6, Math.min(16, 0.7 * Math.sqrt(cellCount)));

/**
 * `radiusPx` equals the upper limit in `radiusOf`; change both together.
 */
const lookIn = (colours: HeatwaveColours): MarkLook<HeatwaveEvent> => ({
  radiusPx: 16,
  // Draws around the origin, so the context must already be moved to the event's place.
  draw(context, event) {
    context.beginPath();
    context.arc(0, 0, radiusOf(event), 0, 2 * Math.PI);
    context.fillStyle = colours[event.maxCategory];
    context.strokeStyle = '#fff';
    context.lineWidth = 2;
    // Filled before the outline, half of whose width lies inside the circle and would otherwise be
    // covered.
    context.fill();
    context.stroke();
  },
});

/**
 * Builds HTML. Its colour comes from the day palette, even when the chart uses the night colours.
 */
function eventTooltip({ bounds, maxCategory, meanCategory, approxAreaKm2 }: HeatwaveEvent, t: TextLookup) {
  return [
    `<b class="scaled" style="--scale: ${MHW_CATEGORY_COLORS[maxCategory]}">${t(CATEGORY_TEXTS[maxCategory])}</b>`,
    t(texts.area, { area: formatCount(Math.round(approxAreaKm2)) }),
    t(texts.extent, {
      southWest: formatLatLng(bounds.south, bounds.west, 0),
      northEast: formatLatLng(bounds.north, bounds.east, 0),
    }),
    t(texts.meanCategory, { mean: formatNumber(meanCategory, 1) }),
  ].join('<br>');
}

/** Map layer: marine heatwaves as coloured cells, with a circle in the middle of each large one. */
export function MarineHeatwaveOverlay() {
  const t = useText();
  const now = useNow(DAY_MS);
  const snapshot = useHeatwaveSnapshot();
  const colours = useHeatwaveColours();
  const look = useMemo(() => lookIn(colours), [colours]);
  const state = useMemo((): AnswerState => {
    // Must precede the next check, which would take undefined for missing data.
    if (snapshot === undefined) return { phase: 'loading' };
    if (!snapshot) return { phase: 'failed', reason: { text: texts.missing } };
    // The day of observation, not the time of download.
    const fetchedAt = Date.parse(snapshot.meta.date);
    // Old data are still drawn, only marked: those of 22 December count as old once 27 December,
    // 0:00 UTC, has passed.
    return { phase: 'ready', fetchedAt, isOld: isPastHeatwaves(snapshot, now) };
  }, [snapshot, now]);
  useReportState(state);
  // The opacity is already in each colour, as two more hex digits: category 4 by day gives
  // `#7e22cecc`. Hence the layer's own opacity of 1, which doesn't fade the cells a second time.
  const cells = useMemo(
    () =>
      snapshot
        ? {
            places: snapshot.cells.map(({ lat, lng, category }) => ({
              lat,
              lng,
              colour: cellColour(category, colours),
            })),
            stepDeg: snapshot.meta.gridDeg,
            opacity: 1,
          }
        : undefined,
    [snapshot, colours],
  );
  return (
    snapshot && (
      <GridLayer
        cells={cells}
        symbols={snapshot.events}
        look={look}
        tooltipHtml={(event) => eventTooltip(event, t)}
      />
    )
  );
}
