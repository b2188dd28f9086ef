/** Dark and light, to be read on every chart: the light one stands on the dark one. */
export const INK = '#0a1628';
export const PAPER = '#e4ecf6';

export const CHART_FONT = '11px B612, system-ui, sans-serif';

/** Writes with a dark casing, as lines have it. */
export function writeOnChart(context: CanvasRenderingContext2D, text: string, x: number, y: number) {
  context.lineWidth = 3;
  context.lineJoin = 'round';
  context.strokeStyle = INK;
  context.strokeText(text, x, y);
  context.fillStyle = PAPER;
  context.fillText(text, x, y);
}

export interface Rectangle {
  left: number;
  top: number;
  width: number;
  height: number;
}

const CELL_PX = 4;

/** Remembers which parts of a frame are taken, so that no text is written over another one. */
export class TakenRoom {
  private readonly across: number;
  private readonly down: number;
  private readonly taken: Uint8Array;

  constructor(width: number, height: number) {
    this.across = Math.ceil(width / CELL_PX);
    this.down = Math.ceil(height / CELL_PX);
    this.taken = new Uint8Array(this.across * this.down);
  }

  isFree(box: Rectangle): boolean {
    return !this.someCell(box, (cell) => this.taken[cell] === 1);
  }

  take(box: Rectangle) {
    this.someCell(box, (cell) => {
      this.taken[cell] = 1;
      return false;
    });
  }

  private someCell({ left, top, width, height }: Rectangle, is: (cell: number) => boolean): boolean {
    const lastX = Math.min(this.across - 1, Math.floor((left + width) / CELL_PX));
    const lastY = Math.min(this.down - 1, Math.floor((top + height) / CELL_PX));
    for (let y = Math.max(0, Math.floor(top / CELL_PX)); y <= lastY; y++)
      for (let x = Math.max(0, Math.floor(left / CELL_PX)); x <= lastX; x++)
        if (is(y * this.across + x)) return true;
    return false;
  }
}
