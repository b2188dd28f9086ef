/*
 * Puts the anchor watch on the Leaflet map and renders nothing through React. The anchor and the
 * watch's state come from the store, and `draw` depends on just these two, so a position check
 * that alters neither leaves it the same function.
 */
import { circle, circleMarker, type LayerGroup, type Map as LeafletMap } from 'leaflet';
import { useCallback } from 'react';
import { unwrapLongitude } from '../../../common/sphere';
import chartLabel from '../../core/map/chartLabel.module.css';
import { ANCHOR_PATH } from '../../core/map/markup';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import { anchorWatchState } from './anchorWatch';
import { useAnchorAlarm } from './useAnchorAlarm';

const ANCHOR = `<svg viewBox="0 0 20 20" width="14" height="14" fill="none" stroke="currentColor" stroke-width="2"><path d="${ANCHOR_PATH}"/></svg>`;

const GREEN = '#22c55e';
const RED = '#ef4444';
const GREY = '#94a3b8';
const AMBER = '#fbbf24';

/** Looks of the alarm circle. "unseen": the position is unknown; "lost": for so long that the alarm sounds. */
const CIRCLE_STYLES = {
  holds: { color: GREEN, weight: 2, dashArray: '6 4', fillOpacity: 0.08 },
  unseen: { color: AMBER, weight: 2, dashArray: '6 4', fillOpacity: 0.08 },
  lost: { color: RED, weight: 3, dashArray: '6 4', fillOpacity: 0.08 },
  drags: { color: RED, weight: 3, fillOpacity: 0.2 },
};

/** Draws the anchor with its alarm circle, and a second circle for the whole length of the chain. */
export function AnchorWatchLayer() {
  const anchor = useAnchorAlarm((s) => s.anchor);
  const watchState = useAnchorAlarm(anchorWatchState);
  const draw = useCallback(
    (group: LayerGroup, map: LeafletMap) => {
      if (!anchor) return;
      const { latitude: lat, longitude, radius, chainLength = 0 } = anchor;
      // Leaflet doesn't wrap longitudes: on a map panned to 181°, an anchor at -179° would
      // otherwise be drawn a whole turn away.
      const position = { lat, lng: unwrapLongitude(longitude, map.getCenter().lng) };
      // With 40 m of chain and a radius of 73.7 m this circle is left out; it appears once the
      // radius is set below 40 m. Without a chain length the default 0 can't exceed the radius.
      if (chainLength > radius)
        circle(position, {
          radius: chainLength,
          color: GREY,
          weight: 1,
          dashArray: '4 4',
          fillOpacity: 0.03,
        }).addTo(group);
      circle(position, { radius, ...CIRCLE_STYLES[watchState] }).addTo(group);
      // This radius is in pixels, not metres, so the mark keeps its size at every zoom.
      circleMarker(position, { radius: 9, color: AMBER, fillColor: '#0a1628', fillOpacity: 1 })
        .bindTooltip(ANCHOR, { permanent: true, direction: 'center', className: chartLabel.label })
        .addTo(group);
    },
    [anchor, watchState],
  );
  useLayerGroup(draw);
  return null;
}
