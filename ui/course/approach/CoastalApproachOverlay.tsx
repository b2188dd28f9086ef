/*
 * Lets the sailor pick a place on the chart and draws what the plan finds around it: the radius,
 * dotted lines through pairs of marks in line, and a badge for each mark. A pick only writes to
 * the `useCoastalApproach` store. The new target comes back from there, directly and by way of
 * `useApproachPlan`, and gives a new `draw`. When marks may be lacking, the reason goes to the
 * report state.
 */
import {
  circle,
  circleMarker,
  divIcon,
  type LayerGroup,
  marker,
  polyline,
  type TooltipOptions,
  tooltip,
} from 'leaflet';
import { useCallback, useMemo } from 'react';
import { destinationPointNm, type LatLng, METRES_PER_NM, unwrapLongitude } from '../../../common/sphere';
import { seamarkLightDescription } from '../../charts/objects/seamark';
import { formatNumber } from '../../core/i18n/format';
import { type TextLookup, useText } from '../../core/i18n/texts';
import chartLabel from '../../core/map/chartLabel.module.css';
import { escapeHtml } from '../../core/map/markup';
import { PickTool } from '../../core/map/PickTool';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import type { AnswerState } from '../../core/net/answer';
import { useReportState } from '../../core/net/reportState';
import { coastalApproach as texts } from '../courseTexts';
import { usePlaceOnChart } from '../usePlaceOnChart';
import styles from './approach.module.css';
import { nameOf } from './nameOf';
import { type CoastalAmer, formatTrueBearing } from './planCoastalApproach';
import { useApproachPlan } from './useApproachPlan';
import { useCoastalApproach } from './useCoastalApproach';

const AMBER = '#fbbf24';
const GREY = '#cbd5e1';
/** The line of a transit ends this far behind the rear mark. */
const BEYOND_NM = 0.4;

/** Position of a transit's label for a bearing to the north, east, south and west: away from the marks. */
const LABEL_SIDES = [
  { direction: 'bottom', offset: [0, 8] },
  { direction: 'left', offset: [-8, 0] },
  { direction: 'top', offset: [0, -8] },
  { direction: 'right', offset: [8, 0] },
] satisfies TooltipOptions[];

const GLYPHS = { light: '★', beacon: '▲', landmark: '◆', buoy: '●' };
/** Colour of an "amer" (French): a mark whose bearing helps to find the way in. */
const colourOf = ({ isLight, kind }: CoastalAmer) =>
  isLight ? '#f87171' : kind === 'buoy' ? '#94a3b8' : '#22d3ee';

/** The chart layer "Coastal Approach": the marks around the chosen place, and which of them are in line from there. */
export function CoastalApproachOverlay() {
  const t = useText();
  const target = useCoastalApproach((s) => s.target);
  const setTarget = useCoastalApproach((s) => s.setTarget);
  const { plan, missingMarksReason } = useApproachPlan();
  const place = usePlaceOnChart();
  useReportState(
    useMemo(
      (): AnswerState | null =>
        missingMarksReason ? { phase: 'nothing', reason: t(missingMarksReason) } : null,
      [missingMarksReason, t],
    ),
  );
  // Passes no name, so a picked place loses the name of the one before it. The store keeps the
  // radius.
  const pick = useCallback(({ lat, lng }: LatLng) => setTarget(lat, lng), [setTarget]);
  const draw = useCallback(
    (group: LayerGroup) => {
      // There is no plan without a target, so the layer stays empty until a place is chosen.
      if (!target || !plan) return;
      const centre = place(target);
      // Keeps marks beyond the 180° meridian next to the target. With the target at 179.9°, a mark
      // at -179.9° is drawn at 180.1°; otherwise its line would cross the whole world.
      const onChart = ({ lat, lng }: LatLng) => ({ lat, lng: unwrapLongitude(lng, centre.lng) });
      // `circle` takes metres, so 5 NM become 9260 and the circle grows with the zoom. The
      // `circleMarker` at its centre takes pixels and keeps its size.
      circle(centre, {
        radius: target.radiusNm * METRES_PER_NM,
        color: AMBER,
        weight: 1,
        opacity: 0.5,
        dashArray: '4 6',
        fillOpacity: 0.02,
        interactive: false,
      }).addTo(group);
      circleMarker(centre, { radius: 6, color: AMBER, fillOpacity: 0.5, interactive: false }).addTo(group);
      for (const [i, { front, rear, bearingTrue, lengthNm }] of plan.transits.entries()) {
        // Measured from the front mark through the rear one: for marks 1 NM apart the line ends
        // 1.4 NM from the front mark.
        const [lat, lng] = destinationPointNm(front.lat, front.lng, bearingTrue, lengthNm + BEYOND_NM);
        const label = `${t(texts.inLine)}<br>${t(texts.bearing)} ${formatTrueBearing(bearingTrue)}`;
        // The names come from chart data and end up in the tooltip's HTML, hence the escaping.
        const names = `${escapeHtml(nameOf(front, t))} ↔ ${escapeHtml(nameOf(rear, t))}`;
        // Grey dots, so that it isn't taken for a track to sail along.
        polyline([centre, onChart(front), onChart(rear), onChart({ lat, lng })], {
          color: GREY,
          weight: 2,
          opacity: 0.8,
          dashArray: '1 7',
        })
          .bindTooltip(`${names}<br>${label}`, { sticky: true })
          .addTo(group);
        // Transits come best first, and only the best gets a permanent label: all lines start at
        // the target, so more labels would cover each other. The bearing picks the side: 100 / 90
        // rounds to 1, a line to the east, with the label on the left. 350 / 90 rounds to 4, which
        // `% 4` turns back into 0 for north.
        if (i === 0)
          tooltip({
            permanent: true,
            className: chartLabel.label,
            ...LABEL_SIDES[Math.round(bearingTrue / 90) % 4],
          })
            .setLatLng(centre)
            .setContent(label)
            .addTo(group);
      }
      for (const amer of plan.amers) {
        // A shining mark of any kind gets the star, so a lit buoy looks like a light. A mark of
        // kind `light` that isn't shining also gets the star through its kind, but in the colour
        // of unlit marks.
        const glyph = amer.isLight ? GLYPHS.light : GLYPHS[amer.kind];
        const html = `<span class="${styles.badge}" style="background: ${colourOf(amer)}">${glyph}</span>`;
        // The empty class name removes the white box that Leaflet gives a `divIcon` by default.
        // With `iconSize` set, Leaflet centres the badge on the mark.
        marker(onChart(amer), { icon: divIcon({ className: '', html, iconSize: [18, 18] }) })
          .bindTooltip(amerTooltip(amer, t))
          .addTo(group);
      }
    },
    [target, plan, place, t],
  );
  useLayerGroup(draw);
  // Picking is active as long as the layer is rendered, so each further pick moves the target.
  return <PickTool active onPick={pick} />;
}

/**
 * Lists all lights of the mark, including those that don't count for `isLight` because they aren't
 * shining.
 */
function amerTooltip(amer: CoastalAmer, t: TextLookup): string {
  const { mark, bearingFromTarget, distanceNm } = amer;
  return [
    `<b class="scaled" style="--scale: ${colourOf(amer)}">${escapeHtml(nameOf(amer, t))}</b>`,
    ...mark.lights.map((light) => escapeHtml(seamarkLightDescription(light, t))),
    `${t(texts.bearing)} ${formatTrueBearing(bearingFromTarget)} · ${formatNumber(distanceNm, 2)} NM`,
    escapeHtml(t(texts.source, { cell: mark.cell })),
  ].join('<br>');
}
