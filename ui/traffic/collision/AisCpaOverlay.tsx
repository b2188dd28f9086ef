import { useCallback, useMemo } from 'react';
import { formatNumber } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { Notice } from '../../core/kit/signals';
import { ChartNote } from '../../core/map/ChartNote';
import type { MarkLook } from '../../core/map/canvas/CanvasMarks';
import type { ChartLine } from '../../core/map/canvas/paintLines';
import { MovingMarks } from '../../core/map/MovingMarks';
import { aisTooltipHtml } from '../ais/aisTooltip';
import { collision } from '../texts';
import { CPA_DANGER_NM, CPA_WARNING_NM, cpaColor } from './collision';
import { useCollisions } from './collisionWatch';
import { PAST_KN } from './colregs';
import type { Encounter } from './encounters';
import { isDanger } from './ringing';

/** A mark where another ship will be at its closest approach. */
interface CpaMark {
  lat: number;
  lng: number;
  encounter: Encounter;
}

const FADED_OPACITY = 0.4;

const MARK_LOOK: MarkLook<CpaMark> = {
  draw(context, { encounter: { cpa, isFaded } }) {
    const colour = cpaColor(cpa);
    context.beginPath();
    context.arc(0, 0, cpa < CPA_DANGER_NM ? 6 : 4, 0, 2 * Math.PI);
    context.globalAlpha = 0.6 * (isFaded ? FADED_OPACITY : 1);
    context.fillStyle = colour;
    context.fill();
    context.globalAlpha = isFaded ? FADED_OPACITY : 1;
    context.strokeStyle = colour;
    context.lineWidth = 2;
    context.stroke();
  },
  radiusPx: 6,
  warning: ({ encounter }) => {
    const { cpa, name } = encounter;
    return isDanger(encounter) ? `⚠ ${formatNumber(cpa, 2)} NM${name && ` · ${name}`}` : null;
  },
};

/** A line from the ship to its position at the closest approach. */
const linesOf = ({ lat, lng, encounter }: CpaMark): ChartLine[] => [
  {
    path: [encounter, { lat, lng }],
    colour: cpaColor(encounter.cpa),
    opacity: encounter.isFaded ? FADED_OPACITY : 0.8,
    ...(encounter.cpa < CPA_DANGER_NM ? { width: 3 } : { width: 2, dash: [6, 4] }),
  },
];

/** Maximum number of marks for ships that pass clear. In a busy strait, more would hide the dangerous ones. */
const MAX_CLEAR = 10;

/** Marks for the ships that haven't passed yet, the most urgent last, so that it is drawn on top. */
function cpaMarks(encounters: readonly Encounter[]): CpaMark[] {
  const approaching = encounters.filter(
    ({ openingKn, isStill, cpa, dangerNm }) => openingKn < PAST_KN && (!isStill || cpa < dangerNm),
  );
  const clear = approaching.filter(({ cpa }) => cpa >= CPA_WARNING_NM).sort((a, b) => b.cpa - a.cpa);
  const near = approaching.filter(({ cpa }) => cpa < CPA_WARNING_NM).sort((a, b) => b.tcpa - a.tcpa);
  return [...clear.slice(-MAX_CLEAR), ...near].map((encounter) => ({
    lat: encounter.cpaLat,
    lng: encounter.cpaLng,
    encounter,
  }));
}

/** The chart layer "CPA/TCPA": where other ships will be closest, or a notice why the collision watch doesn't work. */
export function AisCpaOverlay() {
  const t = useText();
  const encounters = useCollisions((s) => s.encounters);
  const unavailableReason = useCollisions((s) => s.unavailableReason);
  const marks = useMemo(() => cpaMarks(encounters), [encounters]);
  const tooltipHtml = useCallback(
    ({ encounter }: CpaMark) =>
      aisTooltipHtml({ ...encounter, ageMs: Date.now() - encounter.timestamp }, encounter, t),
    [t],
  );
  return (
    <>
      {unavailableReason && (
        <ChartNote>
          <Notice strip signal="warn" title={t(collision.none)}>
            {t(unavailableReason)}
          </Notice>
        </ChartNote>
      )}
      <MovingMarks marks={marks} look={MARK_LOOK} linesOf={linesOf} tooltipHtml={tooltipHtml} />
    </>
  );
}
