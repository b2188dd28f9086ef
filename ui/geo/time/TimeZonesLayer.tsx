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
import { LETS_MENU_THROUGH } from '../../core/map/ChartMenu';
import { escapeHtml } from '../../core/map/markup';
import { useRestingView, useZoom } from '../../core/map/useChartView';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import { useSeenWorld } from '../climate/useSeenWorld';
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
/** For the boundaries of the civil zones. */
const CREDIT = '&copy; <a href="https://www.openstreetmap.org/copyright">OpenStreetMap</a> contributors';
const FOLLOW = { sticky: true, direction: 'top' } as const;

const heading = (name: string, colour: string) => `<b style="color: ${colour}">${escapeHtml(name)}</b>`;

/** The nautical bands with their time, and the civil zones of the land in the colour of theirs. */
export function TimeZonesLayer() {
  useBands();
  useCivilZones(useNow(30 * MINUTE_MS));
  useBandLabels(useNow(MINUTE_MS));
  return null;
}

function useBands() {
  const seen = useSeenWorld();
  const draw = useCallback(
    (group: LayerGroup) => {
      for (const { offsetHours, label, west, east } of NAUTICAL_TIME_ZONES) {
        const color = timeZoneOffsetColor(offsetHours);
        const text = () =>
          `${heading(label, color)} nautical<br>${localTimeAtOffset(offsetHours, Date.now())}`;
        for (const shift of shiftsIntoView(seen, west, east)) {
          const corners: LatLngTuple[] = [[-90, west + shift], [90, east + shift]]; // biome-ignore format: two corners
          rectangle(corners, { color, weight: 0.4, opacity: 0.6, fillOpacity: 0.12, dashArray: '2 4' })
            .bindTooltip(text, FOLLOW)
            .addTo(group);
        }
      }
    },
    [seen],
  );
  useLayerGroup(draw);
}

/** Offsets change on the half hour at the most. */
function useCivilZones(halfHour: number) {
  const seen = useSeenWorld();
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
        if (north < seen.south || south > seen.north) continue;
        const offset = timeZoneOffsetMinutes(tzid, halfHour);
        const color = timeZoneOffsetColor(offset / 60);
        const text = () =>
          `${heading(tzid, color)}<br>${formatUtcOffset(offset)} · ${localTimeAtOffset(offset / 60, Date.now())}`;
        for (const shift of shiftsIntoView(seen, west, east)) {
          const corners = rings.map((ring) => ring.map(([lng, lat]): LatLngTuple => [lat, lng + shift]));
          polygon(corners, {
            color,
            weight: seen.zoom < 4 ? 0.3 : 0.8,
            opacity: 0.9,
            fillOpacity: 0.28,
            attribution: CREDIT,
            className: LETS_MENU_THROUGH,
          })
            .bindTooltip(text, FOLLOW)
            .addTo(group);
        }
      }
    },
    [areas, seen, halfHour],
  );
  useLayerGroup(draw);
}

/** Below the row of heads. */
const LABELS_TOP_PX = 76;

function useBandLabels(now: number) {
  const { south, west, north, east } = useRestingView(0);
  const zoom = useZoom();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the labels stay at their height on the screen
  const draw = useCallback(
    (group: LayerGroup, map: LeafletMap) => {
      if (zoom < 2) return;
      const lat = Math.max(-70, Math.min(70, map.containerPointToLatLng([0, LABELS_TOP_PX]).lat));
      for (const { offsetHours, label } of NAUTICAL_TIME_ZONES) {
        const time = localTimeAtOffset(offsetHours, now);
        const html = `${heading(label, timeZoneOffsetColor(offsetHours))}<br>${time}`;
        const icon = divIcon({ html, className: styles.bandLabel, iconSize: [48, 28], iconAnchor: [24, 14] });
        const centre = 15 * offsetHours;
        for (const shift of shiftsIntoView({ west, east }, centre - 7.5, centre + 7.5)) {
          // In the middle of what is seen of the band.
          const [from, to] = [Math.max(west, centre + shift - 7.5), Math.min(east, centre + shift + 7.5)];
          marker([lat, (from + to) / 2], { icon, interactive: false }).addTo(group);
        }
      }
    },
    [south, west, north, east, zoom, now],
  );
  useLayerGroup(draw);
}
