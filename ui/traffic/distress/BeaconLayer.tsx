/*
 * Puts the distress beacons from the AIS store on the chart as marks with tooltips. beaconsOf
 * turns the raw targets and the boat's position into beacons with kind, test flag and range, and
 * MovingMarks gets that list together with a look and a tooltip function. Tests of a beacon take
 * the same path, but are drawn in the paper colour with their label written beside them and carry
 * no warning text.
 */
import { useCallback, useMemo } from 'react';
import { type TextLookup, useText } from '../../core/i18n/texts';
import type { MarkLook } from '../../core/map/canvas/CanvasMarks';
import { INK, PAPER, writeOnChart } from '../../core/map/canvas/chartText';
import { MovingMarks } from '../../core/map/MovingMarks';
import { escapeHtml } from '../../core/map/markup';
import { useBoat } from '../../core/session/useBoat';
import { useAisVessels } from '../ais/useAisVessels';
import { type Beacon, beaconsOf, placeText } from './beacons';

const DISTRESS_COLOUR = '#ef4444';

/** Draws a ring with a cross, which no ship's mark looks like. */
function drawBeacon(context: CanvasRenderingContext2D, colour: string) {
  // The cross ends on the ring: 9 × √½ is about 6.36, and a point 6.36 across and 6.36 down lies 9
  // from the centre.
  const arm = 9 * Math.SQRT1_2;
  context.beginPath();
  context.arc(0, 0, 9, 0, 2 * Math.PI);
  // Without this moveTo, the next lineTo would also draw a line from the right edge of the ring,
  // where the arc ended.
  context.moveTo(-arm, -arm);
  context.lineTo(arm, arm);
  context.moveTo(arm, -arm);
  context.lineTo(-arm, arm);
  // One path is stroked twice, 6 wide in ink and then 3 wide in the colour, which leaves an ink
  // edge of 1.5 on either side. In the reverse order the ink would cover the colour.
  context.strokeStyle = INK;
  context.lineWidth = 6;
  context.stroke();
  context.strokeStyle = colour;
  context.lineWidth = 3;
  context.stroke();
}

const colourOf = ({ isTest }: Beacon) => (isTest ? PAPER : DISTRESS_COLOUR);

/**
 * The lines are joined as HTML, so the texts, among them the name that the beacon sent, must be
 * escaped. With an empty name, the last line is just the MMSI. The age of the report is reckoned
 * from the moment this is called.
 */
const beaconTooltip = (beacon: Beacon, t: TextLookup) =>
  [
    `<b class="scaled" style="--scale: ${colourOf(beacon)}">${escapeHtml(t(beacon.kind))}</b>`,
    escapeHtml(placeText(beacon, t, Date.now())),
    escapeHtml(`${beacon.name && `${beacon.name} · `}MMSI: ${beacon.mmsi}`),
  ].join('<br>');

/** The distress beacons on the chart. Shown whenever one is heard, whatever layers are on. */
export function BeaconLayer() {
  const t = useText();
  const targets = useAisVessels((s) => s.beacons);
  const position = useBoat((s) => s.position);
  // A new position of the boat changes ranges and order even if no beacon has reported, so both
  // are dependencies.
  const beacons = useMemo(() => beaconsOf(targets, position), [targets, position]);
  const tooltipHtml = useCallback((beacon: Beacon) => beaconTooltip(beacon, t), [t]);
  const look = useMemo(
    (): MarkLook<Beacon> => ({
      draw(context, beacon) {
        if (beacon.isTest) writeOnChart(context, t(beacon.kind), 14, 4);
        drawBeacon(context, colourOf(beacon));
      },
      radiusPx: 10,
      // A test must not be announced as a distress, hence null.
      warning: ({ isTest, kind }) => (isTest ? null : t(kind)),
    }),
    [t],
  );
  return <MovingMarks marks={beacons} look={look} tooltipHtml={tooltipHtml} />;
}
