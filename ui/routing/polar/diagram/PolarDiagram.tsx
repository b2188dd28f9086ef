/*
 * Draws a polar as an SVG and reads a wind angle from the pointer. `PolarDiagram` takes one scale
 * from the highest speed of the whole table, so the curves of different winds can be compared. It
 * puts that scale into `toPoint` and passes this to `Spokes`, `Curve` and `PointsOfCurve`, which
 * place everything through it and mirror the starboard half to port. The pointer's angle is the
 * only state. SVG paints in document order, so the highlighted curve comes after the others and
 * the dots come last.
 */
import { type PointerEvent, useState } from 'react';
import { angleBetween, directionOf, RAD } from '../../../../common/angles';
import { formatNumber } from '../../../core/i18n/format';
import { useText } from '../../../core/i18n/texts';
import { mantineColors } from '../../../core/kit/theme';
import { type Polar, polarSpeed } from '../polar';
import styles from '../polar.module.css';
import { polarDiagram as texts } from '../polarTexts';
import { bestPointsAtTws, polarTwsColor, resamplePolarCurve, speedRings } from './polarPoints';

/**
 * Lengths are in units of the viewBox, so the drawing scales with its element. The centre is at
 * 170 and the outer ring has a radius of 138.
 */
const SIZE = 340;
const CENTRE = SIZE / 2;
/**
 * The margin of 32 holds the angle labels outside the outer ring.
 */
const RADIUS = CENTRE - 32;
/** Radius within which the pointer reads an angle: a little more than the outer ring. */
const POINTER_RADIUS = RADIUS + 14;
const SPOKES = [0, 30, 60, 90, 120, 150, 180];

/** The starboard half of the diagram is 1, the port half -1. */
type Side = 1 | -1;
const SIDES: readonly Side[] = [1, -1];

/** Converts a wind angle and a boat speed to a point of the diagram. */
type ToPoint = (twa: number, speedKn: number, side?: Side) => { x: number; y: number };

interface PolarDiagramProps {
  polar: Polar;
  /** Index of the wind speed that is highlighted. */
  column: number;
}

/**
 * Draws boat speed by wind angle, one curve for each wind speed; the wind blows from the top. A line below the diagram
 * shows the boat speed at the pointer's wind angle, for the highlighted wind speed.
 */
export function PolarDiagram({ polar, column }: PolarDiagramProps) {
  const t = useText();
  const [pointerTwa, setPointerTwa] = useState<number | null>(null);
  // `toPoint` divides by `outerKn`. The panel shows a message instead of this diagram if no speed
  // is above 0.01 kn.
  const { outerKn, stepKn } = speedRings(Math.max(...polar.speeds.flat()));
  // The centre gets no ring: with `outerKn` 8 and `stepKn` 2 the rings are at 2, 4, 6 and 8 kn.
  const rings = Array.from({ length: Math.floor(outerKn / stepKn) }, (_, i) => (i + 1) * stepKn);
  // 0° points up, so x takes the sine and y the cosine, which is subtracted because y grows
  // downwards in SVG. With `outerKn` 8, a speed of 4 kn at 90° has the radius 69: the point is
  // (239, 170) to starboard and (101, 170) to port.
  const toPoint: ToPoint = (twa, speedKn, side = 1) => {
    const radius = (speedKn / outerKn) * RADIUS;
    return { x: CENTRE + side * radius * Math.sin(twa * RAD), y: CENTRE - radius * Math.cos(twa * RAD) };
  };
  // `column` must be a valid index of `polar.tws`; the cast hides an undefined value from the type
  // checker.
  const tws = polar.tws[column] as number;

  const readAngle = ({ clientX, clientY, currentTarget }: PointerEvent<SVGSVGElement>) => {
    // The viewBox is square, so half the width serves as the centre on both axes.
    const { left, top, width } = currentTarget.getBoundingClientRect();
    const x = clientX - left - width / 2;
    const y = clientY - top - width / 2;
    // Converts the limit of 152 units to pixels of the page: in a diagram 680 pixels wide it is
    // 304.
    const isInside = Math.hypot(x, y) < (POINTER_RADIUS * width) / SIZE;
    // y is negated because it grows downwards on the screen. Rounding to whole degrees also means
    // that tiny movements set the same value, for which React needs no new drawing.
    setPointerTwa(isInside ? Math.round(angleBetween(directionOf(x, -y), 0)) : null);
  };

  return (
    <div>
      <svg
        className={`${styles.diagram} face`}
        style={mantineColors}
        viewBox={`0 0 ${SIZE} ${SIZE}`}
        role="img"
        aria-label={polar.name}
        onPointerMove={readAngle}
        onPointerDown={readAngle}
        onPointerLeave={() => setPointerTwa(null)}
      >
        <circle className={styles.disc} cx={CENTRE} cy={CENTRE} r={CENTRE} />
        {rings.map((speed) => (
          <circle
            key={speed}
            className={styles.grid}
            cx={CENTRE}
            cy={CENTRE}
            r={(speed / outerKn) * RADIUS}
          />
        ))}
        <Spokes toPoint={toPoint} outerKn={outerKn} />
        {polar.tws.map(
          (wind, i) => i !== column && <Curve key={wind} polar={polar} column={i} toPoint={toPoint} />,
        )}
        <Curve polar={polar} column={column} toPoint={toPoint} isHighlighted />
        {rings.map((speed) => (
          <text key={speed} x={CENTRE + 9} y={toPoint(0, speed).y + 11}>
            {speed}
          </text>
        ))}
        {pointerTwa !== null &&
          SIDES.map((side) => {
            // The speed `outerKn` makes the line end at the outer ring, whatever the boat speed at
            // this angle is.
            const { x, y } = toPoint(pointerTwa, outerKn, side);
            return <line key={side} className={styles.pointer} x1={CENTRE} y1={CENTRE} x2={x} y2={y} />;
          })}
        <PointsOfCurve polar={polar} column={column} toPoint={toPoint} />
        <text x={CENTRE} y={12}>
          ↓ {t(texts.wind)}
        </text>
      </svg>
      <div className={styles.readout} aria-live="off">
        {pointerTwa !== null && (
          <>
            TWA <b>{pointerTwa}°</b> · {formatNumber(tws)} kts ·{' '}
            <b>{formatNumber(polarSpeed(polar, pointerTwa, tws), 1)} kts</b>
          </>
        )}
      </div>
    </div>
  );
}

/** Lines from the centre for every 30 degrees, with their angles at the rim. */
function Spokes({ toPoint, outerKn }: { toPoint: ToPoint; outerKn: number }) {
  return SPOKES.flatMap((twa) =>
    SIDES.map((side) => {
      if (side < 0 && twa % 180 === 0) return null; // the same line on both sides
      const end = toPoint(twa, outerKn, side);
      // 1.14 times the radius of 138 is about 157, which is outside the outer ring but within the
      // 170 of the disc.
      const label = toPoint(twa, outerKn * 1.14, side);
      const isAxis = twa % 90 === 0;
      return (
        <g key={`${twa} ${side}`}>
          <line
            className={`${styles.grid} ${isAxis ? styles.axis : ''}`}
            x1={CENTRE}
            y1={CENTRE}
            x2={end.x}
            y2={end.y}
          />
          {twa > 0 && (
            <text x={label.x} y={label.y + 4}>
              {twa}°
            </text>
          )}
        </g>
      );
    }),
  );
}

/**
 * `column` is the curve to draw here, which need not be the highlighted one.
 */
interface CurveProps extends PolarDiagramProps {
  toPoint: ToPoint;
}

/**
 * Draws both halves as one closed polygon, so that the highlighted curve can be filled.
 */
function Curve({ polar, column, toPoint, isHighlighted }: CurveProps & { isHighlighted?: boolean }) {
  // Takes one column of the table, a speed for each angle. A missing cell counts as 0.
  const points = resamplePolarCurve(
    polar.twa,
    polar.speeds.map((row) => row[column] ?? 0),
  );
  // Starboard runs through the angles in table order and port in reverse, so the outline goes
  // round the boat once. Without the reversal it would jump from the last starboard point to the
  // first port point and cross itself.
  const outline = [
    ...points.map(({ twa, spd }) => toPoint(twa, spd)),
    ...points.toReversed().map(({ twa, spd }) => toPoint(twa, spd, -1)),
  ];
  // The colour depends on the position of the wind in the table, as it does for the chips of the
  // panel, so the two match.
  const colour = polarTwsColor(column, polar.tws.length);
  return (
    <polygon
      className={isHighlighted ? styles.highlighted : styles.curve}
      points={outline.map(({ x, y }) => `${x.toFixed(1)},${y.toFixed(1)}`).join(' ')}
      stroke={colour}
      fill={isHighlighted ? colour : 'none'}
    />
  );
}

/** Dots at the speeds from the table, and larger ones at the best angles upwind and downwind. */
function PointsOfCurve({ polar, column, toPoint }: CurveProps) {
  const tws = polar.tws[column] as number;
  const { beatAngle, beatVmg, runAngle, runVmg } = bestPointsAtTws(polar, tws);
  // A VMG of 0 means that there is no best angle on that side of the wind, so it gets no mark.
  const bestAngles = [...(beatVmg > 0 ? [beatAngle] : []), ...(runVmg > 0 ? [runAngle] : [])];
  // Speeds of 0, as in the row for 0°, would put their dots on top of each other at the centre.
  const tablePoints = polar.twa.flatMap((twa, i) => {
    const speed = polar.speeds[i]?.[column] ?? 0;
    return speed > 0 ? [{ twa, speed }] : [];
  });
  return SIDES.map((side) => (
    <g key={side}>
      {tablePoints.map(({ twa, speed }) => {
        const { x, y } = toPoint(twa, speed, side);
        return <circle key={twa} cx={x} cy={y} r={1.9} fill={polarTwsColor(column, polar.tws.length)} />;
      })}
      {bestAngles.map((twa) => {
        // A best angle need not be a row of the table, so its speed comes from `polarSpeed` and
        // not from a cell.
        const { x, y } = toPoint(twa, polarSpeed(polar, twa, tws), side);
        return <circle key={twa} className={styles.mark} cx={x} cy={y} r={4.2} />;
      })}
    </g>
  ));
}
