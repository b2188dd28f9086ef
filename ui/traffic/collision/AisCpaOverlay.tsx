import { useCallback, useMemo } from 'react';
import { formatNumber } from '../../core/i18n/format';
import { type TextLookup, useText } from '../../core/i18n/texts';
import { Notice } from '../../core/kit/signals';
import { ChartNote } from '../../core/map/ChartNote';
import type { MarkLook } from '../../core/map/canvas/CanvasMarks';
import { CHART_FONT, INK } from '../../core/map/canvas/chartText';
import type { ChartLine } from '../../core/map/canvas/paintLines';
import { MovingMarks } from '../../core/map/MovingMarks';
import { aisVesselColor } from '../ais/aisTarget';
import { ais, collision } from '../texts';
import { CPA_DANGER_NM, cpaColor } from './collision';
import { type Encounter, isDanger, useCollisions } from './collisionWatch';
import { coloured, encounterLines } from './encounterLines';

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
    if (!isDanger(of)) return;
    context.font = `bold ${CHART_FONT}`;
    context.textAlign = 'center';
    context.lineWidth = 4;
    context.strokeStyle = INK;
    const text = `⚠ ${formatNumber(of.cpa, 2)} NM`;
    context.strokeText(text, 0, 20);
    context.fillStyle = '#ff857c';
    context.fillText(text, 0, 20);
  },
  radiusPx: 6,
};

const linesOf = ({ lat, lng, of }: Closest): ChartLine[] => [
  {
    path: [of, { lat, lng }],
    colour: cpaColor(of.cpa),
    opacity: of.isFaded ? FADED_OPACITY : 0.8,
    ...(of.cpa < CPA_DANGER_NM ? { width: 3 } : { width: 2, dash: [6, 4] }),
  },
];

const tellEncounter = ({ of }: Closest, t: TextLookup) =>
  [coloured(of.name || t(ais.unknown), aisVesselColor(of.vesselType)), ...encounterLines(of, t)].join('<br>');

/** How close the ships around will come, and who gives way; or that nobody watches. */
export function AisCpaOverlay() {
  const t = useText();
  const encounters = useCollisions((s) => s.encounters);
  const lack = useCollisions((s) => s.lack);
  const marks = useMemo(
    () => encounters.map((of): Closest => ({ lat: of.cpaLat, lng: of.cpaLng, of })),
    [encounters],
  );
  const tell = useCallback((mark: Closest) => tellEncounter(mark, t), [t]);
  return (
    <>
      {lack && (
        <ChartNote>
          <Notice strip signal="warn" title={t(collision.none)}>
            {t(lack)}
          </Notice>
        </ChartNote>
      )}
      <MovingMarks marks={marks} look={CLOSEST} linesOf={linesOf} tell={tell} />
    </>
  );
}
