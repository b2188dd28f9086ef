import { divIcon, type LayerGroup, type Map as LeafletMap, marker } from 'leaflet';
import { useCallback, useEffect, useReducer, useState } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { boxContains, shiftsIntoView } from '../../../common/sphere';
import { useText } from '../../core/i18n/texts';
import { LETS_MENU_THROUGH } from '../../core/map/ChartMenu';
import { xInFrame, yInFrame } from '../../core/map/canvas/mercator';
import { escapeHtml } from '../../core/map/markup';
import { writeAmongOthers } from '../../core/map/places/sharedChart';
import { useSharedLayer, visibleFrame } from '../../core/map/places/useSharedLayer';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import type { AnswerState } from '../../core/net/answer';
import { useReportState } from '../../core/net/reportState';
import { useOverlays } from '../../core/session/overlays';
import { useForecastOnChart } from '../../core/session/useForecastOnChart';
import { useMonth } from '../../core/session/useMonth';
import styles from '../climateLayers.module.css';
import { useLandReady } from '../land/useLandReady';
import { WIND_ROSE_ICON_PX, windRoseSvg, zonesWithRose } from './climateMarks';
import { useZoneLocalizer } from './namedZones';
import { isNamedZone, OCEAN_ZONES } from './oceanZones';
import { rosePlace } from './rosePlace';
import { zone as texts } from './texts';
import { useVisibleWorld } from './useVisibleWorld';
import { chooseZone, useChosenZoneId } from './zoneChoice';

/** Said by the layer's switch while the forecast takes the place of all roses. */
const COVERED: AnswerState = { phase: 'nothing', reason: { text: texts.rosesCovered }, isViewEmpty: true };

/** Side of the square that a rose needs. Its rim may touch a name. */
const ROSE_PX = 54;

/**
 * Draws the zones' wind roses for the chosen month, as many as routes, names and forecasts leave room for. Near a coast they are
 * moved off the land. Where that isn't possible, only named zones and the selected one have a rose. A click selects the zone.
 */
export function WindRoseLayer() {
  const month = useMonth((s) => s.month);
  const selectedZoneId = useChosenZoneId();
  /** Whether the roses' rims are coloured by the frequency of gales. */
  const showGaleZones = useOverlays((s) => s.showGaleZones);
  const t = useText();
  const localize = useZoneLocalizer();
  const view = useVisibleWorld();
  const forecast = useForecastOnChart(useShallow((s) => s.area));
  const passage = useForecastOnChart((s) => s.passage);
  const isWindMoving = useForecastOnChart((s) => s.isWindMoving);
  const [isCovered, setIsCovered] = useState(false);
  useReportState(isCovered ? COVERED : null);
  const hasLand = useLandReady();
  const layer = useSharedLayer('climate');
  const [redraws, redraw] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    layer.paintAgain = redraw;
  }, [layer]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: `redraws` counts the changes of what the other layers leave free
  const draw = useCallback(
    (group: LayerGroup, map: LeafletMap) => {
      setIsCovered(isWindMoving);
      if (isWindMoving) return;
      let coveredCount = 0;
      let visibleCount = 0;
      const frame = visibleFrame(map);
      writeAmongOthers(map, layer, frame, [], (room) => {
        const visibleBounds = map.getBounds();
        for (const zone of zonesWithRose(OCEAN_ZONES, view.zoom, selectedZoneId)) {
          if (zone.lat < view.south || zone.lat > view.north) continue;
          const shifts = shiftsIntoView(view, zone.lng);
          const data = shifts.length > 0 && zone.monthlyData.find((record) => record.month === month);
          if (!data) continue;
          if ([forecast, passage].some((area) => area && boxContains(area, zone.lat, zone.lng))) {
            if (shifts.some((shift) => visibleBounds.contains([zone.lat, zone.lng + shift]))) coveredCount++;
            continue;
          }
          const selected = zone.id === selectedZoneId;
          const place = hasLand ? rosePlace(zone, view.zoom) : { ...zone, isClear: true };
          if (!place.isClear && !selected && !isNamedZone(zone)) continue;
          const svg = windRoseSvg(data, selected, data.galesPercent, showGaleZones);
          const name = escapeHtml(localize(zone).name);
          // Inline markup instead of an image: a browser needs a millisecond to decode each SVG image.
          const rose = divIcon({
            className: `${styles.rose} ${LETS_MENU_THROUGH}`,
            html: `<div role="img" aria-label="${name}">${svg}</div>`,
            iconSize: [WIND_ROSE_ICON_PX, WIND_ROSE_ICON_PX],
          });
          const winds = t(texts.tooltip, { speed: data.windSpeed, gales: data.galesPercent });
          // A selected grid point must not cover a named zone, which couldn't be clicked any more.
          const zIndexOffset = isNamedZone(zone) ? 1000 : 0;
          for (const shift of shifts) {
            const position: [number, number] = [place.lat, place.lng + shift];
            const box = {
              left: xInFrame(frame, position[1]) - ROSE_PX / 2,
              top: yInFrame(frame, place.lat) - ROSE_PX / 2,
              width: ROSE_PX,
              height: ROSE_PX,
            };
            if (!selected && !room.isFree(box)) continue;
            room.take(box);
            const isVisible = visibleBounds.contains(position);
            visibleCount += Number(isVisible);
            marker(position, {
              icon: rose,
              zIndexOffset,
              pane: 'overlayPane',
              keyboard: isVisible, // or Tab would go through all roses of the world
              autoPanOnFocus: false,
            })
              .bindTooltip(`<b>${name}</b><br>${winds}`, { direction: 'top', offset: [0, -42] })
              .on('click', () => chooseZone(zone.id))
              .on('keypress', ({ originalEvent }) => originalEvent.key === 'Enter' && chooseZone(zone.id))
              .addTo(group);
          }
        }
      });
      setIsCovered(coveredCount > 0 && visibleCount === 0);
    },
    [
      layer,
      redraws,
      month,
      selectedZoneId,
      showGaleZones,
      forecast,
      passage,
      isWindMoving,
      hasLand,
      view,
      localize,
      t,
    ],
  );
  useLayerGroup(draw);
  return null;
}
