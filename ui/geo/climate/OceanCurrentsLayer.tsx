import { divIcon, type LatLngTuple, type LayerGroup, marker, polyline } from 'leaflet';
import { memo, useCallback } from 'react';
import { directionOf } from '../../../common/compass';
import { shiftsIntoView, unwrapPath } from '../../../common/sphere';
import { type TextLookup, useText } from '../../core/i18n/texts';
import { LETS_MENU_THROUGH } from '../../core/map/ChartMenu';
import { escapeHtml } from '../../core/map/markup';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import { useMonth } from '../../core/session/useMonth';
import { currentArrowStride, currentArrowSvg, currentLineWeight } from './climateMarks';
import { isCurrentActive, OCEAN_CURRENTS, type OceanCurrent } from './oceanCurrents';
import { zone as texts } from './texts';
import { useSeenWorld } from './useSeenWorld';

/** The great currents that run in a month, with arrows. */
export const OceanCurrentsLayer = memo(() => {
  const month = useMonth((s) => s.month);
  const t = useText();
  const seen = useSeenWorld();
  const draw = useCallback(
    (group: LayerGroup) => {
      for (const current of OCEAN_CURRENTS) {
        if (!isCurrentActive(current, month)) continue;
        const axis = unwrapPath(current.points.map(([lat, lng]) => ({ lat, lng })));
        const lngs = axis.map(({ lng }) => lng);
        for (const shift of shiftsIntoView(seen, Math.min(...lngs), Math.max(...lngs))) {
          const path = axis.map(({ lat, lng }): LatLngTuple => [lat, lng + shift]);
          drawCurrent(group, current, path, currentArrowStride(seen.zoom), t);
        }
      }
    },
    [month, seen, t],
  );
  useLayerGroup(draw);
  return null;
});

function drawCurrent(
  group: LayerGroup,
  current: OceanCurrent,
  path: LatLngTuple[],
  stride: number,
  t: TextLookup,
) {
  const { color, speed } = current;
  polyline(path, {
    color,
    weight: currentLineWeight(speed),
    opacity: 0.55,
    dashArray: '6,4',
    interactive: false,
  }).addTo(group);
  for (let i = 0; i < path.length - 1; i += stride) {
    const [from, to] = [path[i], path[i + 1]];
    if (!from || !to) continue;
    const course = directionOf(to[1] - from[1], to[0] - from[0]);
    const html = `<div style="transform: rotate(${course}deg); height: 12px">${currentArrowSvg(color)}</div>`;
    marker([(from[0] + to[0]) / 2, (from[1] + to[1]) / 2], {
      icon: divIcon({ className: LETS_MENU_THROUGH, html, iconSize: [12, 12] }),
    })
      .bindTooltip(tooltip(current, t), { direction: 'top', offset: [0, -6] })
      .addTo(group);
  }
}

function tooltip({ name, color, speed, months }: OceanCurrent, t: TextLookup): string {
  const seasonal = months
    ? ` <small class="scaled" style="--scale: #a78bfa">${t(texts.seasonal)}</small>`
    : '';
  return `<b class="scaled" style="--scale: ${color}">${escapeHtml(name)}</b>${seasonal}<br>${speed.toFixed(1)} kts`;
}
