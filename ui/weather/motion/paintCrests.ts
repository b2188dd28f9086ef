/*
 * Strokes wave crests on a 2D canvas from the swarm's positions and the field's velocities. Each
 * crest is a line of eight points across the direction of movement, bulging forwards, drawn first
 * in the colour of its height and then as foam on top. Nothing is erased here, so the caller has
 * to clear the canvas before each frame.
 */
import { waveHeightColor } from '../../core/map/colourScales';
import type { MotionField } from './motionField';
import type { Swarm } from './swarm';

const POINTS = 8;
const FOAM = '#e0f2fe';

/** Opacity by the fraction of a crest's life: it fades in during the first tenth and out during the last three. */
const presence = (part: number) => (part < 0.1 ? part / 0.1 : part < 0.7 ? 1 : 1 - (part - 0.7) / 0.3);

/** Draws a short curved crest with foam for each particle, wider and stronger in higher seas. */
export function paintCrests(
  context: CanvasRenderingContext2D,
  swarm: Swarm,
  field: MotionField,
  time: number,
) {
  context.lineCap = 'round';
  context.lineJoin = 'round';
  for (let i = 0; i < swarm.count; i++) {
    const cell = swarm.cells[i] as number;
    if (cell < 0) continue;
    const heightM = field.amounts[cell] as number;
    const right = field.right[cell] as number;
    const down = field.down[cell] as number;
    const speed = Math.hypot(right, down) || 1;
    const strength =
      presence((swarm.ages[i] as number) / (swarm.lives[i] as number)) * Math.min(1, heightM / 3);
    if (strength < 0.02) continue;
    const aheadX = right / speed;
    const aheadY = down / speed;
    // The particle's index varies length and wobble, so a crest keeps its own shape from frame to
    // frame without stored random numbers.
    const halfLength = 8 + (i % 7) + 2 * heightM;
    const bulge = 2 + 0.8 * heightM;
    const wobble = 1.2 * Math.sin(0.04 * time + i);
    const width = heightM > 3 ? 2.5 : heightM > 1.5 ? 2 : 1.4;
    const line = (first: number, last: number, ahead: number) => {
      context.beginPath();
      for (let point = first; point <= last; point++) {
        // Runs from −1 to 1 along the crest. The bulge is therefore full in the middle and 0 at
        // both ends.
        const along = (2 * point) / (POINTS - 1) - 1;
        const offset =
          bulge * (1 - along ** 2) + wobble * Math.sin(2 * Math.PI * along + 0.06 * time + i) + ahead;
        context.lineTo(
          (swarm.x[i] as number) - aheadY * halfLength * along + aheadX * offset,
          (swarm.y[i] as number) + aheadX * halfLength * along + aheadY * offset,
        );
      }
      context.stroke();
    };
    context.strokeStyle = waveHeightColor(heightM);
    context.globalAlpha = 0.8 * strength;
    context.lineWidth = width;
    line(0, POINTS - 1, 0);
    context.strokeStyle = FOAM;
    context.globalAlpha = 0.5 * strength * Math.min(1, heightM / 2);
    context.lineWidth = 0.5 * width;
    // Points 2 to 5 only, the middle three sevenths, shifted forwards to the leading side.
    line(2, POINTS - 3, 0.6 * width);
  }
  context.globalAlpha = 1;
}
