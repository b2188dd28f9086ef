/*
 * Shows the zoom level between two buttons that change it. The buttons act on the map alone; the
 * number follows from the map's `zoomend` event, so it also changes after zooming with the wheel
 * or keyboard.
 */
import { ActionIcon } from '@mantine/core';
import { DomEvent } from 'leaflet';
import { Minus, Plus } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { useMap, useMapEvents } from 'react-leaflet';
import { useText } from '../i18n/texts';
import { keepFree } from '../kit/chartRoom';
import { map as texts } from './texts';
import { useZoomNotes } from './useZoomNote';

/** Zoom buttons with the level between them, and a hint if layers show more when zoomed in. */
export function ZoomControl() {
  const map = useMap();
  const t = useText();
  // Leaflet's zoom can be a fraction, so it is rounded: 6.6 is shown as 7.
  const [zoom, setZoom] = useState(() => Math.round(map.getZoom()));
  useMapEvents({ zoomend: () => setZoom(Math.round(map.getZoom())) });
  // Several notes can have the same text, which the hint should name once.
  const incompleteLayers = [...new Set(Object.values(useZoomNotes()))];
  const box = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (!box.current) return;
    // The box lies inside the map's container, so without this a press on a button would also be a
    // click on the chart, and could add a measuring point.
    DomEvent.disableClickPropagation(box.current);
    DomEvent.disableScrollPropagation(box.current);
  }, []);
  return (
    <div ref={box} className="zoom-control" {...keepFree}>
      {incompleteLayers.length > 0 && (
        <span role="status">{t(texts.zoomInFor, { names: incompleteLayers.join(', ') })}</span>
      )}
      <ActionIcon size={36} aria-label={t(texts.zoomOut)} onClick={() => map.zoomOut()}>
        <Minus size={16} />
      </ActionIcon>
      <output>{zoom}</output>
      <ActionIcon size={36} aria-label={t(texts.zoomIn)} onClick={() => map.zoomIn()}>
        <Plus size={16} />
      </ActionIcon>
    </div>
  );
}
