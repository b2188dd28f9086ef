import { useEffect } from 'react';
import { useMap } from 'react-leaflet';
import { useText } from '../i18n/texts';
import { map as texts } from './texts';

/** Elements over the chart, which the click must not hit. */
const OVERLAYS = '.leaflet-popup, .leaflet-tooltip, .leaflet-control-container, .zoom-control';

/** Makes the chart usable with the keyboard: Enter on the focused chart is a click in its middle. */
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
      const init = { clientX: left + width / 2, clientY: top + height / 2, bubbles: true, view: window };
      // A canvas becomes clickable only on a pointer event over one of its marks.
      for (const type of ['pointerdown', 'pointerup'])
        chart.dispatchEvent(new PointerEvent(type, { ...init, pointerType: 'mouse' }));
      const target = document
        .elementsFromPoint(init.clientX, init.clientY)
        .find((element) => chart.contains(element) && !element.closest(OVERLAYS));
      (target ?? chart).dispatchEvent(new MouseEvent('click', { ...init, cancelable: true }));
    };
    // The cross in the middle is hidden while the chart is used with a pointer.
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
