import type { WindowBounds } from '../store';

export interface Screen {
  left: number;
  top: number;
  width: number;
  height: number;
}

const MIN_SIZE = { width: 1024, height: 700 };

/** The part of the title bar that must be on a screen, so that the window can be dragged. */
const GRIP = { width: 120, height: 30 };

/**
 * Allowance for the window's frame, whose size can't be read. On some systems a window's position is that of its frame, on
 * others that of the page within.
 */
const FRAME_PX = { top: 40, bottom: 8 };

const clamp = (value: number, low: number, high: number) => Math.max(low, Math.min(value, high));

/** Where to open the window: at its saved place, unless the screens have changed and it would be out of reach there. */
export function placeInView(saved: WindowBounds, screens: readonly Screen[]): WindowBounds {
  const { x, y } = saved;
  const wanted = {
    width: Math.max(saved.width, MIN_SIZE.width),
    height: Math.max(saved.height, MIN_SIZE.height),
  };
  const savedScreen = screens.find(
    (screen) => x !== undefined && y !== undefined && isGripVisible(screen, x, y, wanted.width),
  );
  const screen = savedScreen ?? screens[0];
  if (!screen) return { ...saved, ...wanted };
  const width = Math.min(wanted.width, screen.width);
  const height = Math.min(wanted.height, screen.height);
  if (x === undefined || y === undefined) {
    const availableHeight = screen.height - FRAME_PX.top - FRAME_PX.bottom;
    const innerHeight = Math.min(height, availableHeight);
    return {
      x: screen.left + Math.round((screen.width - width) / 2),
      y: screen.top + FRAME_PX.top + Math.round((availableHeight - innerHeight) / 2),
      width,
      height: innerHeight,
    };
  }
  if (savedScreen) return { x, y, width, height };
  return {
    x: clamp(x, screen.left, screen.left + screen.width - width),
    y: clamp(y, screen.top, screen.top + screen.height - height),
    width,
    height,
  };
}

function isGripVisible(screen: Screen, x: number, y: number, windowWidth: number): boolean {
  const { left, top, width, height } = screen;
  const visibleWidth = Math.min(x + Math.min(windowWidth, width), left + width) - Math.max(x, left);
  return visibleWidth >= GRIP.width && y >= top && y + GRIP.height <= top + height;
}
