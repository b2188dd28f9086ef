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
import { isDanger } from './collisionAlarm';
import { useCollisions } from './collisionWatch';
import { PAST_KN } from './colregs';
import type { Encounter } from './encounters';

/** An encounter stands where the other ship will be when it is closest. */
interface Closest {
  lat: number;
  lng: number;
  of: Encounter;
}

const FADED_OPACITY = 0.4;

const CLOSEST: MarkLook<Closest> = {
  draw(context, { of }) {
    const colour = cpaColor(of.cpa);
    context.beginPath();
    context.arc(0, 0, of.cpa < CPA_DANGER_NM ? 6 : 4, 0, 2 * Math.PI);
    context.globalAlpha = 0.6 * (of.isFaded ? FADED_OPACITY : 1);
    context.fillStyle = colour;
    context.fill();
    context.globalAlpha = of.isFaded ? FADED_OPACITY : 1;
    context.strokeStyle = colour;
    context.lineWidth = 2;
    context.stroke();
  },
  radiusPx: 6,
  warning: ({ of }) => (isDanger(of) ? `⚠ ${formatNumber(of.cpa, 2)} NM${of.name && ` · ${of.name}`}` : null),
};

const linesOf = ({ lat, lng, of }: Closest): ChartLine[] => [
  {
    path: [of, { lat, lng }],
    colour: cpaColor(of.cpa),
    opacity: of.isFaded ? FADED_OPACITY : 0.8,
    ...(of.cpa < CPA_DANGER_NM ? { width: 3 } : { width: 2, dash: [6, 4] }),
  },
];

/** In a strait the ways of all that pass clear would hide the others: only the nearest ones are shown. */
const MOST_CLEAR = 10;

/** Those that are still to come closest, the most urgent on top. */
function closestOf(encounters: readonly Encounter[]): Closest[] {
  const coming = encounters.filter((one) => one.openingKn < PAST_KN);
  const clear = coming.filter((one) => one.cpa >= CPA_WARNING_NM).sort((a, b) => b.cpa - a.cpa);
  const near = coming.filter((one) => one.cpa < CPA_WARNING_NM).sort((a, b) => b.tcpa - a.tcpa);
  return [...clear.slice(-MOST_CLEAR), ...near].map((of) => ({ lat: of.cpaLat, lng: of.cpaLng, of }));
}

/** How close the ships around will come, and who gives way; or that nobody watches. */
export function AisCpaOverlay() {
  const t = useText();
  const encounters = useCollisions((s) => s.encounters);
  const lack = useCollisions((s) => s.lack);
  const marks = useMemo(() => closestOf(encounters), [encounters]);
  const tell = useCallback(
    ({ of }: Closest) => aisTooltipHtml({ ...of, ageMs: Date.now() - of.timestamp }, of, t),
    [t],
  );
  return (
    <>
      {lack && (
        <ChartNote>
          <Notice strip signal="warn" title={t(collision.none)}>
            {t(lack)}
          </Notice>
        </ChartNote>
      )}
      <MovingMarks marks={marks} look={CLOSEST} linesOf={linesOf} tooltipHtml={tell} />
    </>
  );
}
