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
const BEYOND_NM = 0.4;

/** By quarters of the compass: the words stand on the side where the marks in line don't. */
const OPPOSITE = [
  { direction: 'bottom', offset: [0, 8] },
  { direction: 'left', offset: [-8, 0] },
  { direction: 'top', offset: [0, -8] },
  { direction: 'right', offset: [8, 0] },
] satisfies TooltipOptions[];

const GLYPHS = { light: '★', beacon: '▲', landmark: '◆', buoy: '●' };
const colourOf = ({ isLight, kind }: CoastalAmer) =>
  isLight ? '#f87171' : kind === 'buoy' ? '#94a3b8' : '#22d3ee';

/** Marks of the sailor's charts around the chosen place, and which of them stand in line as seen from there. */
export function CoastalApproachOverlay() {
  const t = useText();
  const target = useCoastalApproach((s) => s.target);
  const setTarget = useCoastalApproach((s) => s.setTarget);
  const { plan, lack } = useApproachPlan();
  const place = usePlaceOnChart();
  useReportState(
    useMemo((): AnswerState | null => (lack ? { phase: 'nothing', reason: t(lack) } : null), [lack, t]),
  );
  const pick = useCallback(({ lat, lng }: LatLng) => setTarget(lat, lng), [setTarget]);
  const draw = useCallback(
    (group: LayerGroup) => {
      if (!target || !plan) return;
      const at = place(target);
      const near = ({ lat, lng }: LatLng) => ({ lat, lng: unwrapLongitude(lng, at.lng) });
      circle(at, {
        radius: target.radiusNm * METRES_PER_NM,
        color: AMBER,
        weight: 1,
        opacity: 0.5,
        dashArray: '4 6',
        fillOpacity: 0.02,
        interactive: false,
      }).addTo(group);
      circleMarker(at, { radius: 6, color: AMBER, fillOpacity: 0.5, interactive: false }).addTo(group);
      for (const [i, { front, rear, bearingTrue, lengthNm }] of plan.transits.entries()) {
        const [lat, lng] = destinationPointNm(front.lat, front.lng, bearingTrue, lengthNm + BEYOND_NM);
        const beyond = near({ lat, lng });
        const words = `${t(texts.inLine)}<br>${t(texts.bearing)} ${formatTrueBearing(bearingTrue)}`;
        const names = `${escapeHtml(nameOf(front, t))} ↔ ${escapeHtml(nameOf(rear, t))}`;
        // Dots in grey: a track to sail along is drawn as a line.
        polyline([at, near(front), near(rear), beyond], {
          color: GREY,
          weight: 2,
          opacity: 0.8,
          dashArray: '1 7',
        })
          .bindTooltip(`${names}<br>${words}`, { sticky: true })
          .addTo(group);
        if (i === 0)
          tooltip({
            permanent: true,
            className: chartLabel.label,
            ...OPPOSITE[Math.round(bearingTrue / 90) % 4],
          })
            .setLatLng(at)
            .setContent(words)
            .addTo(group);
      }
      for (const amer of plan.amers) {
        const glyph = amer.isLight ? GLYPHS.light : GLYPHS[amer.kind];
        const html = `<span class="${styles.badge}" style="background: ${colourOf(amer)}">${glyph}</span>`;
        marker(near(amer), { icon: divIcon({ className: '', html, iconSize: [18, 18] }) })
          .bindTooltip(amerTooltip(amer, t))
          .addTo(group);
      }
    },
    [target, plan, place, t],
  );
  useLayerGroup(draw);
  return <PickTool active onPick={pick} />;
}

function amerTooltip(amer: CoastalAmer, t: TextLookup): string {
  const { mark, bearingFromTarget, distanceNm } = amer;
  return [
    `<b class="scaled" style="--scale: ${colourOf(amer)}">${escapeHtml(nameOf(amer, t))}</b>`,
    ...mark.lights.map((light) => escapeHtml(seamarkLightDescription(light, t))),
    `${t(texts.bearing)} ${formatTrueBearing(bearingFromTarget)} · ${formatNumber(distanceNm, 2)} NM`,
    escapeHtml(t(texts.source, { cell: mark.cell })),
  ].join('<br>');
}
