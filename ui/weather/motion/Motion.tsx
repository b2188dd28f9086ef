import type { Frame } from '../../core/map/canvas/mercator';
import type { MotionField } from './motionField';
import type { MotionLook } from './motionLooks';
import { paintCrests } from './paintCrests';
import { createSwarm, drift, type Swarm, shift } from './swarm';
import { type DotLook, fade, fadeTable, type Picture, paintDots, paintHeads } from './trails';

/** The computer may be busy: what moves then jumps no farther than this, in 60ths of a second. */
const MOST_STEPS = 3;
const STEP_MS = 1000 / 60;
/** Each frame fades every fourth row, and that four times as much: nobody sees it, and it costs a quarter. */
const STRIPES = 4;

/** All of them on an open sea; in a small area so many fewer that they don't crowd. */
const countFor = ({ count }: MotionLook, { live, columns, rows }: MotionField) =>
  Math.ceil(count * Math.min(1, (1.5 * live.length) / (columns * rows)));

/** Animates particles on a canvas for as long as there is something to see. */
export class Motion {
  private readonly look: MotionLook;
  private readonly fading: Uint8Array | null;
  private context: CanvasRenderingContext2D | null = null;
  private frame: Frame | null = null;
  private field: MotionField | null = null;
  private swarm: Swarm | null = null;
  private dots: DotLook | null = null;
  private picture: Picture | null = null;
  private image: ImageData | null = null;
  private request = 0;
  private lastAt = 0;
  private count = 0;

  constructor(look: MotionLook) {
    this.look = look;
    this.fading = look.fading ? fadeTable(1 - (1 - look.fading) ** STRIPES) : null;
  }

  /** Switches to another field or piece of the chart. Returns whether anything moves there. */
  show(context: CanvasRenderingContext2D, frame: Frame, field: MotionField): boolean {
    const before = this.frame;
    this.context = context;
    this.frame = frame;
    this.field = field;
    if (field.live.length === 0) {
      this.stop();
      return false;
    }
    this.dots = this.look.dots?.() ?? null;
    const count = countFor(this.look, field);
    const isAlike = this.swarm && Math.abs(count / this.swarm.count - 1) < 0.25;
    if (this.swarm && isAlike && before?.zoom === frame.zoom) {
      shift(this.swarm, field, before.left - frame.left, before.top - frame.top);
    } else this.swarm = createSwarm(count, field, this.look.lifetime);
    const hasMoved = before?.left !== frame.left || before.top !== frame.top || before.zoom !== frame.zoom;
    if (
      this.fading &&
      (hasMoved || this.image?.width !== frame.width || this.image.height !== frame.height)
    ) {
      const { width, height } = frame;
      this.image = new ImageData(width, height);
      this.picture = { width, height, pixels: new Uint32Array(this.image.data.buffer) };
    }
    this.request ||= requestAnimationFrame(this.step);
    return true;
  }

  stop() {
    cancelAnimationFrame(this.request);
    this.request = 0;
  }

  private readonly step = (now: number) => {
    const { context, field, swarm, look } = this;
    if (!context || !field || !swarm) return;
    this.request = requestAnimationFrame(this.step); // the browser waits while nobody sees the window
    const steps = Math.min(MOST_STEPS, (now - this.lastAt) / STEP_MS);
    this.lastAt = now;
    this.count++;
    if (this.picture && this.fading && this.dots) {
      fade(this.picture, this.fading, this.count % STRIPES, STRIPES);
      paintDots(this.picture, swarm, field, this.dots);
      drift(swarm, field, look.lifetime, steps);
      if (look.hasHeads) paintHeads(this.picture, swarm);
      this.put(context);
    } else {
      drift(swarm, field, look.lifetime, steps);
      context.clearRect(0, 0, context.canvas.width, context.canvas.height);
      paintCrests(context, swarm, field, this.count);
    }
  };

  private put(context: CanvasRenderingContext2D) {
    const { image } = this;
    if (!image) return;
    if (devicePixelRatio === 1) return context.putImageData(image, 0, 0);
    const small = this.smallCanvas(image);
    small.getContext('2d')?.putImageData(image, 0, 0);
    context.clearRect(0, 0, image.width, image.height);
    context.drawImage(small, 0, 0, image.width, image.height);
  }

  private small: OffscreenCanvas | null = null;

  /** On a fine screen the picture is enlarged: four times the pixels would take four times as long. */
  private smallCanvas({ width, height }: ImageData): OffscreenCanvas {
    if (this.small?.width !== width || this.small.height !== height)
      this.small = new OffscreenCanvas(width, height);
    return this.small;
  }
}
