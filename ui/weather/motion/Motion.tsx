import type { Frame } from '../../core/map/canvas/mercator';
import type { MotionField } from './motionField';
import type { MotionLook } from './motionLooks';
import { paintCrests } from './paintCrests';
import { createSwarm, drift, type Swarm, shift } from './swarm';
import { type DotLook, fade, fadeTable, type Picture, paintDots, paintHeads } from './trails';

const STEP_MS = 1000 / 60;
/**
 * In 60ths of a second, as all steps here: twenty frames a second look smooth at the pace of the wind, and each redraws the
 * window, at night through its filter.
 */
const FRAME_STEPS = 3;
/** The computer may be busy: what moves then jumps no farther than this. */
const MOST_STEPS = 2 * FRAME_STEPS;
/** Each frame fades every second row, and that twice as much: nobody sees it, and it costs half. */
const STRIPES = 2;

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
  private pause: ReturnType<typeof setTimeout> | undefined;
  private lastAt = 0;
  private count = 0;

  constructor(look: MotionLook) {
    this.look = look;
    this.fading = look.fading ? fadeTable(1 - (1 - look.fading) ** (STRIPES * FRAME_STEPS)) : null;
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
    this.stop();
    this.request = requestAnimationFrame(this.step); // at once: the canvas is empty
    return true;
  }

  stop() {
    clearTimeout(this.pause);
    cancelAnimationFrame(this.request);
  }

  private readonly step = (now: number) => {
    const { context, field, swarm, look } = this;
    if (!context || !field || !swarm) return;
    // Half a step less than the frame takes, so that it begins with one of the screen's.
    this.pause = setTimeout(
      () => {
        this.request = requestAnimationFrame(this.step); // the browser waits while nobody sees the window
      },
      (FRAME_STEPS - 0.5) * STEP_MS,
    );
    const steps = Math.min(MOST_STEPS, (now - this.lastAt) / STEP_MS);
    this.lastAt = now;
    this.count++;
    if (this.picture && this.fading && this.dots) {
      fade(this.picture, this.fading, this.count % STRIPES, STRIPES);
      // Several dots for each frame, so that a trail has no gaps.
      for (let dot = 0; dot < FRAME_STEPS; dot++) {
        paintDots(this.picture, swarm, field, this.dots);
        drift(swarm, field, look.lifetime, steps / FRAME_STEPS);
      }
      if (look.hasHeads) paintHeads(this.picture, swarm);
      this.put(context);
    } else {
      drift(swarm, field, look.lifetime, steps);
      context.clearRect(0, 0, context.canvas.width, context.canvas.height);
      paintCrests(context, swarm, field, now / STEP_MS);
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
