/*
 * Turns the list of ocean currents into lines and arrowheads for the canvas grid layer. The month
 * picks the currents, and from these come the lines and, together with the zoom, the arrows. Each
 * stage is memoised on its own inputs, so a zoom that changes the stride rebuilds the arrows but
 * leaves the lines alone. Lines and arrows both take their points from `axisOf`, which keeps the
 * arrows on the lines.
 */
import { memo, useCallback, useMemo } from 'react';
import { directionOf } from '../../../common/angles';
import { type LatLng, unwrapPath } from '../../../common/sphere';
import { formatNumber } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import type { MarkLook } from '../../core/map/canvas/CanvasMarks';
import { mercatorX, mercatorY } from '../../core/map/canvas/mercator';
import { drawArrowHead } from '../../core/map/canvas/shapes';
import { GridLayer } from '../../core/map/GridLayer';
import { escapeHtml } from '../../core/map/markup';
import { useZoom } from '../../core/map/useChartView';
import { useMonth } from '../../core/session/useMonth';
import { currentArrowStride, currentLineWeight } from './climateMarks';
import { isCurrentActive, OCEAN_CURRENTS, type OceanCurrent } from './oceanCurrents';
import { zone as texts } from './texts';

interface CurrentArrow extends LatLng {
  current: OceanCurrent;
  /** Degrees clockwise from the top of the chart. */
  direction: number;
}

/**
 * Declared once outside the component, so that the layer gets the same object at each render.
 */
const ARROW: MarkLook<CurrentArrow> = {
  draw: (context, { current, direction }) => drawArrowHead(context, direction, current.color),
  radiusPx: 6,
};

/**
 * Points are stored as latitude and longitude pairs. Longitudes have to run on across 180°: the
 * mean of 170 and 190 is 180, but that of 170 and -170 would be 0, on the other side of the world.
 */
const axisOf = ({ points }: OceanCurrent) => unwrapPath(points.map(([lat, lng]) => ({ lat, lng })));

/** Draws the ocean currents that run in the chosen month, as dashed lines with arrows. */
export const OceanCurrentsLayer = memo(() => {
  const month = useMonth((s) => s.month);
  const t = useText();
  const stride = currentArrowStride(useZoom());
  const currents = useMemo(
    () => OCEAN_CURRENTS.filter((current) => isCurrentActive(current, month)),
    [month],
  );
  const lines = useMemo(
    () =>
      currents.map((current) => ({
        path: axisOf(current),
        colour: current.color,
        width: currentLineWeight(current.speed),
        opacity: 0.55,
        dash: [6, 4],
      })),
    [currents],
  );
  const arrows = useMemo(() => currents.flatMap((current) => arrowsOn(current, stride)), [currents, stride]);
  const tooltipHtml = useCallback(
    ({ current: { name, french, color, speed, months } }: CurrentArrow) => {
      // Only a current that lists its months is marked as seasonal.
      const seasonal = months
        ? ` <small class="scaled" style="--scale: #a78bfa">${t(texts.seasonal)}</small>`
        : '';
      return `<b class="scaled" style="--scale: ${color}">${escapeHtml(t([name, french]))}</b>${seasonal}<br>${formatNumber(speed, 1)} kts`;
    },
    [t],
  );
  return <GridLayer lines={lines} symbols={arrows} look={ARROW} tooltipHtml={tooltipHtml} />;
});

/** Returns an arrow for the middle of every `stride`th leg of a current. */
function arrowsOn(current: OceanCurrent, stride: number): CurrentArrow[] {
  const axis = axisOf(current);
  return axis.flatMap((from, i) => {
    const to = axis[i + 1];
    // The last point has no successor and starts no leg. With five points and a stride of 2,
    // arrows stand on legs 0 and 2.
    if (!to || i % stride !== 0) return [];
    // The direction is measured on the Mercator plane, not on the sphere, so that the arrowhead
    // lies along the line as drawn. Mercator y grows southwards, hence the minus sign below: equal
    // steps east and south give 135°.
    const east = mercatorX(to.lng) - mercatorX(from.lng);
    const south = mercatorY(to.lat) - mercatorY(from.lat);
    const middle = { lat: (from.lat + to.lat) / 2, lng: (from.lng + to.lng) / 2 };
    return [{ ...middle, current, direction: directionOf(east, -south) }];
  });
}
