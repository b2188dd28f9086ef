import { RAD } from '../../../../common/angles';
import { INK } from './chartText';

interface Arrow {
  /** Where it points, in degrees true. */
  towards: number;
  lengthPx: number;
  colour: string;
  width?: number;
}

/** Draws an arrow with its middle at 0, 0. Rotates the context. */
export function drawArrow(
  context: CanvasRenderingContext2D,
  { towards, lengthPx, colour, width = 2 }: Arrow,
) {
  const tip = -lengthPx / 2;
  const head = 2 + 2 * width;
  context.rotate(towards * RAD);
  context.beginPath();
  context.moveTo(0, -tip);
  context.lineTo(0, tip + head);
  context.lineWidth = width;
  context.lineCap = 'round';
  context.strokeStyle = colour;
  context.stroke();
  context.beginPath();
  context.moveTo(0, tip);
  context.lineTo(head * 0.7, tip + 1.4 * head);
  context.lineTo(-head * 0.7, tip + 1.4 * head);
  context.fillStyle = colour;
  context.fill();
}

/** Draws an arrow head without a shaft, with its middle at 0, 0. Rotates the context. */
export function drawArrowHead(context: CanvasRenderingContext2D, towards: number, colour: string) {
  context.rotate(towards * RAD);
  context.beginPath();
  context.moveTo(0, -6);
  context.lineTo(6, 6);
  context.lineTo(0, 3);
  context.lineTo(-6, 6);
  context.fillStyle = colour;
  context.fill();
}

/** Draws a ship seen from above with its middle at 0, 0, or a disc if the heading is unknown. Rotates the context. */
export function drawShip(context: CanvasRenderingContext2D, heading: number | null, colour: string) {
  context.beginPath();
  if (heading === null) context.arc(0, 0, 6, 0, 2 * Math.PI);
  else {
    context.rotate(heading * RAD);
    context.moveTo(0, -9);
    context.lineTo(7, 9);
    context.lineTo(-7, 9);
    context.closePath();
  }
  context.fillStyle = colour;
  context.strokeStyle = INK;
  context.lineWidth = 3;
  context.lineJoin = 'round';
  context.stroke();
  context.fill();
}
