/*
 * Draws a rectangle for each named zone in view and writes its name at the upper edge where there
 * is room. Each run of `draw` starts with a new label placer, which remembers the names written so
 * far and refuses those that would overlap them. The order of the zones therefore decides which
 * names survive, and the selected zone goes first. A click stores the choice, which changes
 * `selectedZoneId` and so leads to a new drawing.
 */
import { type LatLngTuple, type LayerGroup, latLngBounds, rectangle, tooltip } from 'leaflet';
import { useCallback } from 'react';
import { shiftsIntoView } from '../../../common/sphere';
import { LETS_MENU_THROUGH } from '../../core/map/ChartMenu';
import { mercatorX, mercatorY } from '../../core/map/canvas/mercator';
import { escapeHtml } from '../../core/map/markup';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import styles from '../climateLayers.module.css';
import { OCEAN_ZONE_BOUNDS, useZoneLocalizer } from './namedZones';
import { OCEAN_ZONES } from './oceanZones';
import { useVisibleWorld } from './useVisibleWorld';
import { chooseZone, useChosenZoneId } from './zoneChoice';

const SELECTED = '#fbbf24';
/** Approximate size of a letter in a zone's label. */
const LETTER_PX = 7;
const LINE_PX = 16;

/** Returns a function that places a label and returns true, or returns false where it would overlap an earlier one. */
function labelPlacer(zoom: number) {
  // Width of the whole world in pixels: 2048 at zoom 3.
  const worldPx = 256 * 2 ** zoom;
  const placed: { x: number; y: number; width: number }[] = [];
  return ([lat, lng]: LatLngTuple, name: string): boolean => {
    const x = mercatorX(lng) * worldPx;
    const y = mercatorY(lat) * worldPx;
    const width = name.length * LETTER_PX;
    // Labels are free of each other if they are far enough apart in either direction. Two names of
    // ten letters are 70 px wide each: with centres 60 px apart and 10 px in height they collide,
    // at 71 px they don't. Refused labels aren't remembered and block nothing.
    const isFree = placed.every(
      (label) => Math.abs(label.x - x) > (label.width + width) / 2 || Math.abs(label.y - y) > LINE_PX,
    );
    if (isFree) placed.push({ x, y, width });
    return isFree;
  };
}

/** Draws the outlines and names of the named ocean zones. A click selects the zone. */
export function OceanZonePolygons() {
  const selectedZoneId = useChosenZoneId();
  const localize = useZoneLocalizer();
  const view = useVisibleWorld();
  const draw = useCallback(
    (group: LayerGroup) => {
      const placeLabel = labelPlacer(view.zoom);
      // Copied first, because `sort` would reorder the shared list. The comparison moves the
      // selected zone to the front and leaves the others in their order.
      const selectedFirst = [...OCEAN_ZONE_BOUNDS].sort(
        (a, b) => Number(b.id === selectedZoneId) - Number(a.id === selectedZoneId),
      );
      for (const { id, color, polygon: corners } of selectedFirst) {
        const zone = OCEAN_ZONES.find((z) => z.id === id);
        // Bounds without a matching zone have no name to show and are skipped.
        if (!zone) continue;
        const selected = id === selectedZoneId;
        const look = selected
          ? { color: SELECTED, weight: 3, opacity: 0.9, fillOpacity: 0.2 }
          : { color, weight: 1.5, opacity: 0.6, dashArray: '6 4', fillOpacity: 0.08 };
        const { name } = localize(zone);
        const label = `<span style="color: ${look.color}; font-weight: ${selected ? 700 : 500}">${escapeHtml(name)}</span>`;
        const lngs = corners.map(([, lng]) => lng);
        for (const shift of shiftsIntoView(view, Math.min(...lngs), Math.max(...lngs))) {
          // The box around all corners, so a zone with slanting sides would still appear as a
          // rectangle.
          const outline = latLngBounds(corners.map(([lat, lng]): LatLngTuple => [lat, lng + shift]));
          rectangle(outline, { ...look, fillColor: color, className: LETS_MENU_THROUGH })
            .on('click', () => chooseZone(id))
            .addTo(group);
          // At the upper edge, because the zone's wind rose is in the middle.
          const upperEdge: LatLngTuple = [outline.getNorth(), outline.getCenter().lng];
          // Only the name is dropped here; the outline is already on the chart and can still be
          // clicked.
          if (!placeLabel(upperEdge, name)) continue;
          tooltip(upperEdge, {
            content: label,
            permanent: true,
            direction: 'bottom',
            className: styles.zoneName,
          }).addTo(group);
        }
      }
    },
    [selectedZoneId, localize, view],
  );
  useLayerGroup(draw);
  return null;
}
