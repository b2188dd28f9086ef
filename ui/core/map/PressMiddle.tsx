import { useEffect } from 'react';
import { useMap } from 'react-leaflet';
import { useText } from '../i18n/texts';
import { map as texts } from './texts';

/** What lies over the chart itself, such as what the last press has opened. */
const OVER_IT = '.leaflet-popup, .leaflet-tooltip, .leaflet-control-container, .zoom-control';

/** Enter on the focused chart presses its middle, for whatever waits for a press there: tools, marks, the water. */
export function PressMiddle() {
  const map = useMap();
  const t = useText();
  useEffect(() => {
    Object.assign(map.getContainer(), { role: 'region', ariaLabel: t(texts.chart) });
  }, [map, t]);
  useEffect(() => {
    const chart = map.getContainer();
    const onKey = (event: KeyboardEvent) => {
      if (event.key !== 'Enter' || event.repeat || event.target !== chart) return;
      event.preventDefault();
      const { left, top, width, height } = chart.getBoundingClientRect();
      const at = { clientX: left + width / 2, clientY: top + height / 2, bubbles: true, view: window };
      // What is drawn on a canvas takes a press only once it was aimed at.
      for (const type of ['pointerdown', 'pointerup'])
        chart.dispatchEvent(new PointerEvent(type, { ...at, pointerType: 'mouse' }));
      const pressed = document
        .elementsFromPoint(at.clientX, at.clientY)
        .find((element) => chart.contains(element) && !element.closest(OVER_IT));
      (pressed ?? chart).dispatchEvent(new MouseEvent('click', { ...at, cancelable: true }));
    };
    const onPointer = ({ isTrusted }: Event) => isTrusted && chart.toggleAttribute('data-pointed', true);
    const onKeyboard = () => chart.removeAttribute('data-pointed');
    chart.addEventListener('keydown', onKey);
    chart.addEventListener('pointerdown', onPointer);
    addEventListener('keydown', onKeyboard, true);
    return () => {
      chart.removeEventListener('keydown', onKey);
      chart.removeEventListener('pointerdown', onPointer);
      removeEventListener('keydown', onKeyboard, true);
    };
  }, [map]);
  return null;
}
