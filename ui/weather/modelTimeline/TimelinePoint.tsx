import { divIcon, type LayerGroup, type LeafletMouseEvent, Marker } from 'leaflet';
import { useCallback } from 'react';
import { useMapEvents } from 'react-leaflet';
import type { LatLng } from '../../../common/sphere';
import { useText } from '../../core/i18n/texts';
import { escapeHtml } from '../../core/map/markup';
import { PickTool } from '../../core/map/PickTool';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import { timeline as texts } from './texts';
import styles from './timeline.module.css';
import { putTimelinePoint, useTimelinePlace } from './useModelTimeline';

/** The place that the timeline tells of. Without one, the next click puts it there. */
export function TimelinePoint() {
  const place = useTimelinePlace();
  return place ? (
    <DraggablePointMarker lat={place.lat} lng={place.lng} onMove={putTimelinePoint} />
  ) : (
    <PickTool active onPick={putTimelinePoint} />
  );
}

const SIZE_PX = 18;

interface DraggablePointMarkerProps extends LatLng {
  onMove: (to: LatLng) => void;
}

/** A point that is dragged, or put somewhere with a click while Alt or Shift is held. */
function DraggablePointMarker({ lat, lng, onMove }: DraggablePointMarkerProps) {
  const t = useText();
  const label = t(texts.point);
  useMapEvents({
    click({ latlng, originalEvent: { altKey, shiftKey } }: LeafletMouseEvent) {
      if (altKey || shiftKey) onMove(latlng.wrap());
    },
  });
  const draw = useCallback(
    (group: LayerGroup) => {
      const icon = divIcon({ className: styles.point, iconSize: [SIZE_PX, SIZE_PX] });
      const point = new Marker([lat, lng], { icon, draggable: true, zIndexOffset: 900 });
      point.on('dragend', () => onMove(point.getLatLng().wrap()));
      point.bindTooltip(escapeHtml(label), { direction: 'top', offset: [0, -SIZE_PX / 2] });
      group.addLayer(point);
    },
    [lat, lng, onMove, label],
  );
  useLayerGroup(draw);
  return null;
}
