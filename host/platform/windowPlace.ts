import type { WindowBounds } from '../store';

export interface Screen {
  left: number;
  top: number;
  width: number;
  height: number;
}

const SMALLEST = { width: 1024, height: 700 };

/** The least part of the title bar that must be on a screen, so that the window can be dragged. */
const GRIP = { width: 120, height: 30 };

/**
 * What the system may draw round a window, and tells to nobody. On some systems a window's place is that of its frame, on
 * others that of the page within: with this much room both fit.
 */
const FRAME_PX = { top: 40, bottom: 8 };

const clamp = (value: number, low: number, high: number) => Math.max(low, Math.min(value, high));

/** Where to open the window: at its saved place, unless the screens have changed and it can't be reached there. */
export function placeInView(saved: WindowBounds, screens: readonly Screen[]): WindowBounds {
  const { x, y } = saved;
  const wanted = {
    width: Math.max(saved.width, SMALLEST.width),
    height: Math.max(saved.height, SMALLEST.height),
  };
  const home = screens.find(
    (screen) => x !== undefined && y !== undefined && holdsGrip(screen, x, y, wanted.width),
  );
  const screen = home ?? screens[0];
  if (!screen) return { ...saved, ...wanted };
  const width = Math.min(wanted.width, screen.width);
  const height = Math.min(wanted.height, screen.height);
  if (x === undefined || y === undefined) {
    const room = screen.height - FRAME_PX.top - FRAME_PX.bottom;
    const inner = Math.min(height, room);
    return {
      x: screen.left + Math.round((screen.width - width) / 2),
      y: screen.top + FRAME_PX.top + Math.round((room - inner) / 2),
      width,
      height: inner,
    };
  }
  if (home) return { x, y, width, height };
  return {
    x: clamp(x, screen.left, screen.left + screen.width - width),
    y: clamp(y, screen.top, screen.top + screen.height - height),
    width,
    height,
  };
}

function holdsGrip({ left, top, width, height }: Screen, x: number, y: number, windowWidth: number): boolean {
  const seen = Math.min(x + Math.min(windowWidth, width), left + width) - Math.max(x, left);
  return seen >= GRIP.width && y >= top && y + GRIP.height <= top + height;
}
