/*
 * Draws one picture marker per zone for the given month and reports clicks to the parent, which
 * owns the selection. `draw` fills a Leaflet group and is handed to `useLayerGroup`; React itself
 * renders nothing. Its dependency list decides when the roses are drawn anew, so whatever `draw`
 * reads must be listed there.
 */
import { icon, type LayerGroup, marker } from 'leaflet';
import { memo, useCallback } from 'react';
import { shiftsIntoView } from '../../common/sphere';
import { useText } from '../core/i18n/texts';
import { escapeHtml } from '../core/map/markup';
import { useLayerGroup } from '../core/map/useLayerGroup';
import { WIND_ROSE_ICON_PX, windRoseSvg, zonesWithRose } from './climateMarks';
import { useZoneLocalizer } from './namedZones';
import type { OceanZone } from './oceanZones';
import { zone as texts } from './texts';
import { useSeenWorld } from './useSeenWorld';

interface WindRoseLayerProps {
  zones: readonly OceanZone[];
  /** 1 to 12. */
  month: number;
  selectedZoneId: string | null;
  onSelectZone: (id: string) => void;
  /** Colours the rings by how often it blows a gale. */
  showGaleZones: boolean;
}

/** The winds of a month, a rose for each zone. A click chooses the zone. */
export const WindRoseLayer = memo((props: WindRoseLayerProps) => {
  // `memo` compares props by identity: a new `zones` array or `onSelectZone` function on each
  // render of the parent would make a new `draw` each time.
  const { zones, month, selectedZoneId, onSelectZone, showGaleZones } = props;
  const t = useText();
  const localize = useZoneLocalizer();
  const seen = useSeenWorld();
  const draw = useCallback(
    (group: LayerGroup) => {
      for (const zone of zonesWithRose(zones, seen.zoom, selectedZoneId)) {
        if (zone.lat < seen.south || zone.lat > seen.north) continue;
        const shifts = shiftsIntoView(seen, zone.lng);
        // Without a shift there is nothing to show, so the search for the month is spared. Both
        // `false` and a missing record end at the next check.
        const data = shifts.length > 0 && zone.monthlyData.find((record) => record.month === month);
        if (!data) continue;
        const selected = zone.id === selectedZoneId;
        const svg = windRoseSvg(data, selected, data.galesPercent, showGaleZones);
        // Encoding is needed because a bare # in a colour would cut the data URL short.
        const rose = icon({
          iconUrl: `data:image/svg+xml,${encodeURIComponent(svg)}`,
          iconSize: [WIND_ROSE_ICON_PX, WIND_ROSE_ICON_PX],
        });
        const { name } = localize(zone);
        const winds = t(texts.tooltip, { speed: data.windSpeed, gales: data.galesPercent });
        for (const shift of shifts) {
          // With a shift of -360, a zone at 170° gets its marker at -190°. The offset of 1000
          // lifts the selected rose above its neighbours. The tooltip is parsed as HTML, hence the
          // escaped name; `alt` takes it raw.
          marker([zone.lat, zone.lng + shift], { icon: rose, alt: name, zIndexOffset: selected ? 1000 : 0 })
            .bindTooltip(`<b>${escapeHtml(name)}</b><br>${winds}`, { direction: 'top', offset: [0, -42] })
            .on('click', () => onSelectZone(zone.id))
            .addTo(group);
        }
      }
    },
    [zones, month, selectedZoneId, onSelectZone, showGaleZones, seen, localize, t],
  );
  useLayerGroup(draw);
  return null;
});
