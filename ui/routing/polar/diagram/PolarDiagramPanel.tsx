import { type PointerEvent, useMemo, useState } from 'react';
import { angleBetween, directionOf, RAD } from '../../../../common/angles';
import { formatNumber } from '../../../core/i18n/format';
import { useContentLanguage } from '../../../core/i18n/language';
import { useText } from '../../../core/i18n/texts';
import { AiAnalysis } from '../../../core/kit/AiAnalysis';
import { Figures } from '../../../core/kit/Figures';
import kit from '../../../core/kit/kit.module.css';
import { Empty } from '../../../core/kit/phases';
import { ChoiceChip } from '../../../core/kit/signals';
import { mantineColors } from '../../../core/kit/theme';
import { useAiTexts } from '../../../core/net/aiWriting';
import shared from '../../routing.module.css';
import { type Polar, polarSpeed, speedsKey } from '../polar';
import styles from '../polar.module.css';
import { polarDiagram as texts } from '../polarTexts';
import { polarAnalysisRequest } from './polarAnalysis';
import {
  bestPointsAtTws,
  mostEfficientWind,
  polarTwsColor,
  resamplePolarCurve,
  speedRings,
} from './polarPoints';

const SIDE = 340;
const MIDDLE = SIDE / 2;
const RADIUS = MIDDLE - 32;

/** Speeds by wind angle, one curve for each wind. The wind blows from the top. */
export function PolarDiagramPanel({ polar }: { polar: Polar }) {
  const t = useText();
  const language = useContentLanguage();
  const [column, setColumn] = useState(() => mostEfficientWind(polar));
  const tws = polar.tws[column] ?? 0;
  const analysis = `polar ${language} ${speedsKey(polar)}`;
  const isExplained = useAiTexts((s) => Boolean(s[analysis]?.text));
  const best = useMemo(() => bestPointsAtTws(polar, tws), [polar, tws]);
  if (Math.max(...polar.speeds.flat()) <= 0.01) return <Empty>{t(texts.diagramEmpty)}</Empty>;
  const made = (label: string, twa: number, vmg: number) => ({
    label: `${label} · VMG ${formatNumber(vmg, 2)}`,
    value: vmg > 0 ? formatNumber(polarSpeed(polar, twa, tws), 1) : null,
    unit: vmg > 0 ? `kn ${twa}°` : undefined,
  });
  return (
    <div className={shared.stack}>
      <b>{polar.name}</b>
      <Diagram polar={polar} column={column} />
      <fieldset
        className={shared.chips}
        style={{ border: 0, padding: 0, margin: 0 }}
        aria-label={t(texts.highlighted)}
      >
        {polar.tws.map((wind, i) => (
          <ChoiceChip key={wind} chosen={i === column} onChoose={() => setColumn(i)}>
            <span className="scaled" style={{ ['--scale' as string]: polarTwsColor(i, polar.tws.length) }}>
              {formatNumber(wind)}
            </span>
          </ChoiceChip>
        ))}
        <span className={kit.note}>kn</span>
      </fieldset>
      <Figures
        figures={[
          made(`↑ ${t(texts.beat)}`, best.beatAngle, best.beatVmg),
          made(`↓ ${t(texts.run)}`, best.runAngle, best.runVmg),
        ]}
      />
      <div>
        <AiAnalysis
          id={analysis}
          title={t(texts.explain)}
          request={() => polarAnalysisRequest(polar, language)}
        />
        {isExplained && <span className={kit.note}>{t(texts.explainDisclaimer)}</span>}
      </div>
    </div>
  );
}

type Side = 1 | -1;

function Diagram({ polar, column }: { polar: Polar; column: number }) {
  const t = useText();
  const [pointer, setPointer] = useState<number | null>(null);
  const { outerKn, stepKn } = speedRings(Math.max(...polar.speeds.flat()));
  const place = (twa: number, speedKn: number, side: Side = 1) => {
    const r = (speedKn / outerKn) * RADIUS;
    return { x: MIDDLE + side * r * Math.sin(twa * RAD), y: MIDDLE - r * Math.cos(twa * RAD) };
  };
  const tws = polar.tws[column] as number;
  const { beatAngle, beatVmg, runAngle, runVmg } = bestPointsAtTws(polar, tws);
  const rings = Array.from({ length: Math.floor(outerKn / stepKn) }, (_, i) => (i + 1) * stepKn);
  const spokes = [0, 30, 60, 90, 120, 150, 180];

  const look = ({ clientX, clientY, currentTarget }: PointerEvent<SVGSVGElement>) => {
    const { left, top, width } = currentTarget.getBoundingClientRect();
    const [x, y] = [clientX - left - width / 2, clientY - top - width / 2];
    const isNear = Math.hypot(x, y) < ((RADIUS + 14) * width) / SIDE;
    setPointer(isNear ? Math.round(angleBetween(directionOf(x, -y), 0)) : null);
  };

  const curve = (j: number) => {
    const points = resamplePolarCurve(
      polar.twa,
      polar.speeds.map((row) => row[j] ?? 0),
    );
    const outline = [
      ...points.map(({ twa, spd }) => place(twa, spd)),
      ...points.toReversed().map(({ twa, spd }) => place(twa, spd, -1)),
    ];
    const colour = polarTwsColor(j, polar.tws.length);
    const isShown = j === column;
    return (
      <polygon
        key={polar.tws[j]}
        className={isShown ? styles.highlighted : styles.curve}
        points={outline.map(({ x, y }) => `${x.toFixed(1)},${y.toFixed(1)}`).join(' ')}
        stroke={colour}
        fill={isShown ? colour : 'none'}
      />
    );
  };
  const others = polar.tws.flatMap((_, j) => (j === column ? [] : [curve(j)]));
  const sides: readonly Side[] = [1, -1];
  const dots = polar.twa.flatMap((twa, i) => {
    const speed = polar.speeds[i]?.[column] ?? 0;
    return speed > 0 ? [{ twa, speed }] : [];
  });
  const marks = [...(beatVmg > 0 ? [beatAngle] : []), ...(runVmg > 0 ? [runAngle] : [])];
  return (
    <div>
      <svg
        className={`${styles.diagram} face`}
        style={mantineColors}
        viewBox={`0 0 ${SIDE} ${SIDE}`}
        role="img"
        aria-label={polar.name}
        onPointerMove={look}
        onPointerDown={look}
        onPointerLeave={() => setPointer(null)}
      >
        <circle className={styles.disc} cx={MIDDLE} cy={MIDDLE} r={MIDDLE} />
        {rings.map((speed) => (
          <circle
            key={speed}
            className={styles.grid}
            cx={MIDDLE}
            cy={MIDDLE}
            r={(speed / outerKn) * RADIUS}
          />
        ))}
        {spokes.flatMap((twa) =>
          sides.map((side) => {
            const end = place(twa, outerKn, side);
            const label = place(twa, outerKn * 1.14, side);
            const isAxis = twa % 90 === 0;
            if (side < 0 && twa % 180 === 0) return null;
            return (
              <g key={`${twa} ${side}`}>
                <line
                  className={`${styles.grid} ${isAxis ? styles.axis : ''}`}
                  x1={MIDDLE}
                  y1={MIDDLE}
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
        )}
        {others}
        {curve(column)}
        {rings.map((speed) => (
          <text key={speed} x={MIDDLE + 9} y={place(0, speed).y + 11}>
            {speed}
          </text>
        ))}
        {pointer !== null &&
          sides.map((side) => {
            const end = place(pointer, outerKn, side);
            return (
              <line key={side} className={styles.pointer} x1={MIDDLE} y1={MIDDLE} x2={end.x} y2={end.y} />
            );
          })}
        {sides.map((side) => (
          <g key={side}>
            {dots.map(({ twa, speed }) => {
              const { x, y } = place(twa, speed, side);
              return (
                <circle key={twa} cx={x} cy={y} r={1.9} fill={polarTwsColor(column, polar.tws.length)} />
              );
            })}
            {marks.map((twa) => {
              const { x, y } = place(twa, polarSpeed(polar, twa, tws), side);
              return <circle key={twa} className={styles.mark} cx={x} cy={y} r={4.2} />;
            })}
          </g>
        ))}
        <text x={MIDDLE} y={12}>
          ↓ {t(texts.wind)}
        </text>
      </svg>
      <div className={styles.readout} aria-live="off">
        {pointer !== null && (
          <>
            TWA <b>{pointer}°</b> · {formatNumber(tws)} kn ·{' '}
            <b>{formatNumber(polarSpeed(polar, pointer, tws), 1)} kn</b>
          </>
        )}
      </div>
    </div>
  );
}
