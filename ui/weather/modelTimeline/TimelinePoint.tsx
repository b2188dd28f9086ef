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
import { setTimelinePoint, useModelTimeline, useTimelinePlace } from './useModelTimeline';

/** Marks the place for which the timeline compares weather models. Without one, the next click chooses it. */
export function TimelinePoint() {
  const place = useTimelinePlace();
  const isCustom = useModelTimeline((s) => s.customPoint !== null);
  if (!place) return <PickTool active onPick={setTimelinePoint} />;
  return (
    <DraggablePointMarker lat={place.lat} lng={place.lng} isFollowing={!isCustom} onMove={setTimelinePoint} />
  );
}

const SIZE_PX = 18;
const RING_PX = 36;

interface DraggablePointMarkerProps extends LatLng {
  /** The place is that of the boat or a waypoint. It gets a ring that can't be dragged and takes no clicks. */
  isFollowing: boolean;
  onMove: (to: LatLng) => void;
}

/** The place's marker. A click on the chart with Alt or Shift moves it. */
function DraggablePointMarker({ lat, lng, isFollowing, onMove }: DraggablePointMarkerProps) {
  const t = useText();
  const label = t(texts.point);
  useMapEvents({
    click({ latlng, originalEvent: { altKey, shiftKey } }: LeafletMouseEvent) {
      if (altKey || shiftKey) onMove(latlng.wrap());
    },
  });
  const draw = useCallback(
    (group: LayerGroup) => {
      const size = isFollowing ? RING_PX : SIZE_PX;
      const icon = divIcon({
        className: isFollowing ? styles.ring : styles.point,
        iconSize: [size, size],
      });
      const point = new Marker([lat, lng], {
        icon,
        interactive: !isFollowing,
        draggable: !isFollowing,
        zIndexOffset: 900,
      });
      point.on('dragend', () => onMove(point.getLatLng().wrap()));
      if (!isFollowing) point.bindTooltip(escapeHtml(label), { direction: 'top', offset: [0, -SIZE_PX / 2] });
      group.addLayer(point);
    },
    [lat, lng, isFollowing, onMove, label],
  );
  useLayerGroup(draw);
  return null;
}
