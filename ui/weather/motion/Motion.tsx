import type { Frame } from '../../core/map/canvas/mercator';
import { isRedNight } from '../../core/map/colourScales';
import type { MotionField } from './motionField';
import type { MotionLook } from './motionLooks';
import { paintCrests } from './paintCrests';
import { createSwarm, moveSwarm, type Swarm, shiftSwarm } from './swarm';
import { type DotLook, fade, fadeTable, type PixelImage, paintDots, paintHeads } from './trails';

const STEP_MS = 1000 / 60;
/**
 * Frame interval in steps of 1/60 s, the unit of all durations here. Twenty frames a second look smooth enough. Each one makes
 * the browser redraw the whole window. At night it also applies the red filter to the window, so there are half as many.
 */
const FRAME_STEPS = { day: 3, night: 6 };
/** Interval at which each row fades. By day a frame fades only every second row, which isn't visible and costs half. */
const FADE_STEPS = 6;

/** Number of particles, reduced where only a small part of the chart has any movement. */
const particleCount = ({ count }: MotionLook, { live, columns, rows }: MotionField) =>
  Math.ceil(count * Math.min(1, (1.5 * live.length) / (columns * rows)));

/** Animates the wind or the waves on a canvas: wind as particles with fading trails, waves as moving crests. */
export class Motion {
  private readonly look: MotionLook;
  private readonly fading: Uint8Array | null;
  private context: CanvasRenderingContext2D | null = null;
  private frame: Frame | null = null;
  private field: MotionField | null = null;
  private swarm: Swarm | null = null;
  private dots: DotLook | null = null;
  private pixelImage: PixelImage | null = null;
  private image: ImageData | null = null;
  private request = 0;
  private pause: ReturnType<typeof setTimeout> | undefined;
  private lastFrameMs = 0;
  private frameCount = 0;
  private frameSteps = FRAME_STEPS.day;

  constructor(look: MotionLook) {
    this.look = look;
    this.fading = look.fading ? fadeTable(1 - (1 - look.fading) ** FADE_STEPS) : null;
  }

  /**
   * Starts the animation. Called again when the chart has moved (`frame`), the weather has changed (`field`), or the night mode
   * was switched. Returns false if there is no wind or waves in view.
   */
  show(context: CanvasRenderingContext2D, frame: Frame, field: MotionField): boolean {
    const previousFrame = this.frame;
    this.context = context;
    this.frame = frame;
    this.field = field;
    if (field.live.length === 0) {
      this.stop();
      return false;
    }
    this.dots = this.look.dots?.() ?? null;
    this.frameSteps = isRedNight() ? FRAME_STEPS.night : FRAME_STEPS.day;
    const count = particleCount(this.look, field);
    const isSimilar = this.swarm && Math.abs(count / this.swarm.count - 1) < 0.25;
    if (this.swarm && isSimilar && previousFrame?.zoom === frame.zoom) {
      shiftSwarm(this.swarm, field, previousFrame.left - frame.left, previousFrame.top - frame.top);
    } else this.swarm = createSwarm(count, field, this.look.lifetime);
    const hasMoved =
      previousFrame?.left !== frame.left ||
      previousFrame.top !== frame.top ||
      previousFrame.zoom !== frame.zoom;
    if (
      this.fading &&
      (hasMoved || this.image?.width !== frame.width || this.image.height !== frame.height)
    ) {
      const { width, height } = frame;
      this.image = new ImageData(width, height);
      this.pixelImage = { width, height, pixels: new Uint32Array(this.image.data.buffer) };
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
    const { context, field, swarm, look, frameSteps } = this;
    if (!context || !field || !swarm) return;
    // Half a step early, so that the next animation frame of the browser isn't missed.
    this.pause = setTimeout(
      () => {
        this.request = requestAnimationFrame(this.step); // isn't called while the window is hidden
      },
      (frameSteps - 0.5) * STEP_MS,
    );
    const steps = Math.min(2 * frameSteps, (now - this.lastFrameMs) / STEP_MS); // limited after a delayed frame
    this.lastFrameMs = now;
    this.frameCount++;
    if (this.pixelImage && this.fading && this.dots) {
      const stripes = FADE_STEPS / frameSteps;
      fade(this.pixelImage, this.fading, this.frameCount % stripes, stripes);
      // Several dots for each frame make a trail without gaps.
      for (let dot = 0; dot < frameSteps; dot++) {
        paintDots(this.pixelImage, swarm, field, this.dots);
        moveSwarm(swarm, field, look.lifetime, steps / frameSteps);
      }
      if (look.hasHeads) paintHeads(this.pixelImage, swarm);
      this.copyToCanvas(context);
    } else {
      // Wave crests leave no trails, so each frame is drawn anew.
      moveSwarm(swarm, field, look.lifetime, steps);
      context.clearRect(0, 0, context.canvas.width, context.canvas.height);
      paintCrests(context, swarm, field, now / STEP_MS);
    }
  };

  private copyToCanvas(context: CanvasRenderingContext2D) {
    const { image } = this;
    if (!image) return;
    if (devicePixelRatio === 1) return context.putImageData(image, 0, 0);
    const scaledCanvas = this.smallCanvas(image);
    scaledCanvas.getContext('2d')?.putImageData(image, 0, 0);
    context.clearRect(0, 0, image.width, image.height);
    context.drawImage(scaledCanvas, 0, 0, image.width, image.height);
  }

  private small: OffscreenCanvas | null = null;

  /** Canvas with one pixel for each CSS pixel. On a high-resolution screen its image is enlarged, which is faster. */
  private smallCanvas({ width, height }: ImageData): OffscreenCanvas {
    if (this.small?.width !== width || this.small.height !== height)
      this.small = new OffscreenCanvas(width, height);
    return this.small;
  }
}
