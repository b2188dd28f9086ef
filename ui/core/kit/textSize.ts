import * as v from 'valibot';
import { create } from 'zustand';
import { storedValue } from '../store/storedValue';

/**
 * The size of texts and controls on phones and tablets, whose browsers can only enlarge a part of the page. The page gets a
 * narrower viewport, which the browser enlarges to the width of the window, and the layout adapts.
 */

/** In percent, as in the browsers of laptops. */
const SIZES = [100, 110, 125, 150, 175, 200];
/** The narrowest page in which the layout works. */
const NARROWEST_PX = 280;

/** The sizes that fit this screen, also upright. */
export const TEXT_SIZES = SIZES.filter(
  (percent) =>
    (100 * Math.min(globalThis.screen?.width ?? 0, globalThis.screen?.height ?? 0)) / percent >= NARROWEST_PX,
);

const storedSize = storedValue('brivanta-text-size', v.picklist(SIZES), 100);

export const useTextSize = create<{ percent: number }>()(() => ({ percent: storedSize.read() }));

export function setTextSize(percent: number): void {
  useTextSize.setState({ percent });
  storedSize.write(percent);
  applyTextSize();
}

function applyTextSize() {
  const { percent } = useTextSize.getState();
  const widthPx = (visualViewport?.width ?? innerWidth) * (visualViewport?.scale ?? 1); // of the window
  const isEnlarged = percent !== 100 && TEXT_SIZES.includes(percent);
  const content = isEnlarged
    ? `width=${Math.round((100 * widthPx) / percent)}`
    : 'width=device-width, initial-scale=1';
  const viewport = document.querySelector<HTMLMetaElement>('meta[name=viewport]');
  if (viewport && viewport.content !== content) viewport.content = content;
}

/** Applies the chosen size, again whenever the device is turned. Returns the clean-up. */
export function keepTextSize(): () => void {
  applyTextSize();
  addEventListener('resize', applyTextSize);
  return () => removeEventListener('resize', applyTextSize);
}
