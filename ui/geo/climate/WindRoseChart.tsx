/*
 * Renders the wind sectors as a radar polygon over dashed rings and spokes. `windRadar` does the
 * geometry, and the component places its points in an SVG whose origin is the centre. The same
 * sectors also yield the spoken summary, the letters around the rim and the areas that open the
 * tooltips.
 */
import { formatLetters, formatNumber, formatWithUnit } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { Tooltip } from '../../core/kit/Tooltip';
import { common } from '../../core/kit/texts';
import { RADAR_RADIUS, windRadar } from './climateMarks';
import { stats } from './texts';
import type { WindRoseSector } from './windClimate';

const AMBER = '#f59e0b';
const HEIGHT = 220;

/**
 * Builds the `points` attribute of a polygon: (3.14, -2) becomes "3.1,-2.0".
 */
const path = (points: readonly { x: number; y: number }[]) =>
  points.map(({ x, y }) => `${x.toFixed(1)},${y.toFixed(1)}`).join(' ');

/** A radar chart of how often the wind comes from each direction. A tooltip shows the figures of a sector. */
export function WindRoseChart({ windRose }: { windRose: readonly WindRoseSector[] }) {
  const t = useText();
  // Directions are put into the reader's letters beforehand, so labels, summary and tooltips
  // agree. They also serve as React keys and must differ from sector to sector.
  const { scale, sectors } = windRadar({
    windRose: windRose.map((sector) => ({ ...sector, direction: formatLetters(sector.direction) })),
  });
  const summary = sectors
    .map(({ direction, percent }) => `${direction} ${formatWithUnit(percent, '%')}`)
    .join(', ');
  // The view box runs from -110 to 110 both ways, so circles and spokes start at the centre
  // without coordinates of their own. The sector polygons come last, to lie on top and catch the
  // pointer. Their fill is transparent rather than `none`, which would leave the inside deaf to
  // it. Without sectors the scale is left out.
  return (
    <svg
      width="100%"
      height={HEIGHT}
      viewBox={`${-HEIGHT / 2} ${-HEIGHT / 2} ${HEIGHT} ${HEIGHT}`}
      role="img"
      aria-label={`${t(stats.frequency)}${t(common.colon)} ${summary}`}
      fontSize={11}
    >
      <g fill="none" stroke="var(--line)" strokeDasharray="3 3">
        {[0.25, 0.5, 0.75, 1].map((part) => (
          <circle key={part} r={part * RADAR_RADIUS} />
        ))}
        {sectors.map(({ direction, corners }) => (
          <line key={direction} x2={corners[1]?.x} y2={corners[1]?.y} />
        ))}
      </g>
      <polygon
        points={path(sectors.map(({ point }) => point))}
        fill={AMBER}
        fillOpacity={0.35}
        stroke={AMBER}
        strokeWidth={1.5}
      />
      {sectors.map(({ direction, label }) => (
        <text key={direction} {...label} fill="var(--text)" textAnchor="middle" dominantBaseline="central">
          {direction}
        </text>
      ))}
      <text x={14} y={-RADAR_RADIUS - 3} fill="var(--soft)">
        {sectors.length > 0 && formatWithUnit(scale, '%')}
      </text>
      {sectors.map(({ direction, percent, avgSpeed, corners }) => (
        <Tooltip
          key={direction}
          position="top"
          content={t(stats.sector, { direction, percent: formatNumber(percent, 1), speed: avgSpeed })}
        >
          <polygon points={path([{ x: 0, y: 0 }, ...corners])} fill="transparent" />
        </Tooltip>
      ))}
    </svg>
  );
}
