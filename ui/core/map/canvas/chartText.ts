/** The dark and the light colour for texts and marks: light on dark is legible on every chart. */
export const INK = '#0a1628';
export const PAPER = '#e4ecf6';

export const CHART_FONT = '11px B612, system-ui, sans-serif';

/** Writes a light text with a dark outline. */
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

/** Keeps track of the occupied parts of a frame, in a grid of small cells, so that labels don't overlap. */
export class OccupiedSpace {
  private readonly columns: number;
  private readonly rows: number;
  private readonly taken: Uint8Array;
  /** All that was taken, in this order. */
  readonly boxes: Rectangle[] = [];

  constructor(width: number, height: number) {
    this.columns = Math.ceil(width / CELL_PX);
    this.rows = Math.ceil(height / CELL_PX);
    this.taken = new Uint8Array(this.columns * this.rows);
  }

  isFree(box: Rectangle): boolean {
    return !this.someCell(box, (cell) => this.taken[cell] === 1);
  }

  take(box: Rectangle) {
    this.boxes.push(box);
    this.someCell(box, (cell) => {
      this.taken[cell] = 1;
      return false;
    });
  }

  /** Like `Array.some` for the cells that a rectangle touches, without building a list of them for thousands of labels. */
  private someCell({ left, top, width, height }: Rectangle, test: (cell: number) => boolean): boolean {
    const lastX = Math.min(this.columns - 1, Math.floor((left + width) / CELL_PX));
    const lastY = Math.min(this.rows - 1, Math.floor((top + height) / CELL_PX));
    for (let y = Math.max(0, Math.floor(top / CELL_PX)); y <= lastY; y++)
      for (let x = Math.max(0, Math.floor(left / CELL_PX)); x <= lastX; x++)
        if (test(y * this.columns + x)) return true;
    return false;
  }
}
