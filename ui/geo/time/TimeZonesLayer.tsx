import {
  divIcon,
  type LatLngTuple,
  type LayerGroup,
  type Map as LeafletMap,
  marker,
  polygon,
  rectangle,
} from 'leaflet';
import { useCallback, useEffect, useState } from 'react';
import { shiftsIntoView } from '../../../common/sphere';
import { formatUtcOffset } from '../../core/i18n/clock';
import { useNow } from '../../core/kit/useNow';
import { OSM_ATTRIBUTION } from '../../core/map/baseMaps';
import { LETS_MENU_THROUGH } from '../../core/map/ChartMenu';
import { escapeHtml } from '../../core/map/markup';
import { useRestingView, useZoom } from '../../core/map/useChartView';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import { useVisibleWorld } from '../climate/useVisibleWorld';
import styles from '../climateLayers.module.css';
import {
  loadTimeZonePolygons,
  localTimeAtOffset,
  NAUTICAL_TIME_ZONES,
  type TimeZoneArea,
  timeZoneOffsetColor,
  timeZoneOffsetMinutes,
} from './timeZones';

const MINUTE_MS = 60_000;
/** The tooltip follows the pointer. */
const TOOLTIP = { sticky: true, direction: 'top' } as const;

const heading = (name: string, colour: string) => `<b style="color: ${colour}">${escapeHtml(name)}</b>`;

/** Draws the nautical time zones of the sea and the civil ones of the land, coloured by their offset, with the local time. */
export function TimeZonesLayer() {
  useBands();
  useCivilZones(useNow(30 * MINUTE_MS));
  useBandLabels(useNow(MINUTE_MS));
  return null;
}

function useBands() {
  const view = useVisibleWorld();
  const draw = useCallback(
    (group: LayerGroup) => {
      for (const { offsetHours, label, west, east } of NAUTICAL_TIME_ZONES) {
        const color = timeZoneOffsetColor(offsetHours);
        const text = () =>
          `${heading(label, color)} nautical<br>${localTimeAtOffset(offsetHours, Date.now())}`;
        for (const shift of shiftsIntoView(view, west, east)) {
          const corners: LatLngTuple[] = [[-90, west + shift], [90, east + shift]]; // biome-ignore format: two corners
          rectangle(corners, { color, weight: 0.4, opacity: 0.6, fillOpacity: 0.12, dashArray: '2 4' })
            .bindTooltip(text, TOOLTIP)
            .addTo(group);
        }
      }
    },
    [view],
  );
  useLayerGroup(draw);
}

/** Draws the civil zones for a time that advances every half hour, because daylight saving can change their offsets. */
function useCivilZones(timeMs: number) {
  const view = useVisibleWorld();
  const [areas, setAreas] = useState<readonly TimeZoneArea[]>([]);
  useEffect(() => {
    let mounted = true;
    loadTimeZonePolygons().then((loaded) => mounted && loaded && setAreas(loaded));
    return () => {
      mounted = false;
    };
  }, []);
  const draw = useCallback(
    (group: LayerGroup) => {
      for (const { tzid, rings, west, south, east, north } of areas) {
        if (north < view.south || south > view.north) continue;
        const offset = timeZoneOffsetMinutes(tzid, timeMs);
        const color = timeZoneOffsetColor(offset / 60);
        const text = () =>
          `${heading(tzid, color)}<br>${formatUtcOffset(offset)} · ${localTimeAtOffset(offset / 60, Date.now())}`;
        for (const shift of shiftsIntoView(view, west, east)) {
          const corners = rings.map((ring) => ring.map(([lng, lat]): LatLngTuple => [lat, lng + shift]));
          polygon(corners, {
            color,
            weight: view.zoom < 4 ? 0.3 : 0.8,
            opacity: 0.9,
            fillOpacity: 0.28,
            attribution: OSM_ATTRIBUTION, // the boundaries of the civil zones
            className: LETS_MENU_THROUGH,
          })
            .bindTooltip(text, TOOLTIP)
            .addTo(group);
        }
      }
    },
    [areas, view, timeMs],
  );
  useLayerGroup(draw);
}

/** Distance of the labels from the chart's upper edge, below the row of panel heads. */
const LABELS_TOP_PX = 76;

/** Labels the nautical zones with name and local time. */
function useBandLabels(nowMs: number) {
  const { south, west, north, east } = useRestingView(0);
  const zoom = useZoom();
  // biome-ignore lint/correctness/useExhaustiveDependencies: drawn again after each move, so that the labels keep their height on the screen
  const draw = useCallback(
    (group: LayerGroup, map: LeafletMap) => {
      if (zoom < 2) return;
      const lat = Math.max(-70, Math.min(70, map.containerPointToLatLng([0, LABELS_TOP_PX]).lat));
      for (const { offsetHours, label } of NAUTICAL_TIME_ZONES) {
        const time = localTimeAtOffset(offsetHours, nowMs);
        const html = `${heading(label, timeZoneOffsetColor(offsetHours))}<br>${time}`;
        const icon = divIcon({ html, className: styles.bandLabel, iconSize: [48, 28], iconAnchor: [24, 14] });
        const centre = 15 * offsetHours;
        for (const shift of shiftsIntoView({ west, east }, centre - 7.5, centre + 7.5)) {
          // Centred on the visible part of the band.
          const visibleWest = Math.max(west, centre + shift - 7.5);
          const visibleEast = Math.min(east, centre + shift + 7.5);
          marker([lat, (visibleWest + visibleEast) / 2], { icon, interactive: false }).addTo(group);
        }
      }
    },
    [south, west, north, east, zoom, nowMs],
  );
  useLayerGroup(draw);
}
