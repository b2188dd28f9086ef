import { divIcon, type LayerGroup, marker, polygon, polyline, tooltip } from 'leaflet';
import { useCallback, useMemo } from 'react';
import { destinationPointNm, type LatLng, middleOf, unwrapLongitude } from '../../../common/sphere';
import { formatNumber } from '../../core/i18n/format';
import { type TextLookup, useText } from '../../core/i18n/texts';
import { Notice } from '../../core/kit/signals';
import { useNow } from '../../core/kit/useNow';
import { ChartNote } from '../../core/map/ChartNote';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import type { AnswerState } from '../../core/net/answer';
import { useReportState } from '../../core/net/reportState';
import { useBoat } from '../../core/session/useBoat';
import { useChartPlace } from '../../core/session/useChartPlace';
import { doubtNm } from '../../course/reckoning/deadReckoning';
import { useReckoning } from '../../course/reckoning/useReckoning';
import { usePlaceOnChart } from '../../course/usePlaceOnChart';
import { useLandReady } from '../../geo/land/useLandReady';
import { trueWind } from '../../onboard/signalk/trueWind';
import { useInstruments } from '../../onboard/signalk/useInstruments';
import styles from '../hazards.module.css';
import { type LeeShore, leeShoreOf } from './leeShore';
import { leeShore as texts } from './leeShoreTexts';

const LOOK_MS = 5000;
/** A younger fix is the present position. */
const LOST_MS = 30_000;
/** Who may be anywhere in a circle of that size can't be warned of a coast. */
const MOST_DOUBT_NM = 5;

const LOOKS = {
  critical: { colour: '#ef4444', iconPx: 48, halfDeg: 40, fillOpacity: 0.25, weight: 3 },
  warning: { colour: '#f97316', iconPx: 40, halfDeg: 30, fillOpacity: 0.18, weight: 2 },
  info: { colour: '#3b82f6', iconPx: 32, halfDeg: 30, fillOpacity: 0.1, weight: 2, dashArray: '4 4' },
};

interface Watched {
  at: LatLng;
  doubtNm: number;
  /** Whose place it is. */
  of: 'boat' | 'reckoning' | 'chart';
}

/** Where to look for a coast. The chart's centre serves only whoever has never told a position. */
function watchedPlace(now: number, centre: LatLng): Watched | null {
  const { reckoned } = useReckoning.getState();
  if (!reckoned) return useBoat.getState().position ? null : { at: centre, doubtNm: 0, of: 'chart' };
  const at = { lat: reckoned.lat, lng: reckoned.lng };
  if (now - reckoned.fix.at < LOST_MS) return { at, doubtNm: 0, of: 'boat' };
  const doubt = doubtNm(reckoned, now);
  return doubt > MOST_DOUBT_NM ? null : { at, doubtNm: doubt, of: 'reckoning' };
}

/** The coast that the wind would drive the boat onto, or that nobody watches for one. */
export function LeeShoreOverlay() {
  const t = useText();
  const tick = useNow(LOOK_MS);
  const centre = useChartPlace((s) => s.center);
  const isLandKnown = useLandReady();
  const hasPlace = useReckoning((s) => s.reckoned !== null);
  const hasInstruments = useInstruments((s) => s.data?.connected === true);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the boat is looked at with each tick, not with each of its values
  const { wind, watched, shore } = useMemo(() => {
    const now = Date.now();
    const wind = trueWind(useInstruments.getState().data, now);
    const watched = watchedPlace(now, centre);
    const shore = wind && watched && isLandKnown ? leeShoreOf({ ...watched, wind }) : null;
    return { wind, watched, shore };
  }, [tick, centre, isLandKnown, hasPlace, hasInstruments]);

  const lack = !wind ? texts.noWind : !watched ? texts.noPlace : !isLandKnown ? texts.noLand : null;
  const isOnLand = shore === 'onLand';
  useReportState(
    useMemo(
      (): AnswerState | null =>
        isOnLand ? { phase: 'failed', reason: { text: texts.onLand }, isShort: true } : null,
      [isOnLand],
    ),
  );
  // Redrawn only when something of it has changed.
  const known = JSON.stringify(
    shore && !isOnLand && watched && wind && { shore, watched, fromDeg: Math.round(wind.fromDeg) },
  );
  const place = usePlaceOnChart();
  const draw = useCallback(
    (group: LayerGroup) => {
      const found = JSON.parse(known) as Found | null;
      if (found) drawShore(group, found, place, t);
    },
    [known, place, t],
  );
  useLayerGroup(draw);
  return (
    lack && (
      <ChartNote>
        <Notice strip signal="warn" title={t(texts.noWatch)}>
          {t(lack)}
        </Notice>
      </ChartNote>
    )
  );
}

interface Found {
  shore: LeeShore;
  watched: Watched;
  fromDeg: number;
}

const ARC_STEP_DEG = 2;

function drawShore(
  group: LayerGroup,
  { shore, watched, fromDeg }: Found,
  place: (at: LatLng) => LatLng,
  t: TextLookup,
) {
  const { severity, coastNm, bearing, offDownwind } = shore;
  const { colour: color, iconPx, halfDeg, ...line } = LOOKS[severity];
  const boat = place(watched.at);
  const near = ({ lat, lng }: LatLng) => ({ lat, lng: unwrapLongitude(lng, boat.lng) });
  const coast = near(shore.coast);
  const arc = Array.from({ length: halfDeg + 1 }, (_, i) => {
    const [lat, lng] = destinationPointNm(boat.lat, boat.lng, bearing - halfDeg + i * ARC_STEP_DEG, coastNm);
    return near({ lat, lng });
  });
  polygon([boat, ...arc], { color, interactive: false, ...line }).addTo(group);
  polyline([boat, coast], {
    color,
    weight: 2.5,
    opacity: 0.8,
    dashArray: '8 5',
    interactive: false,
  }).addTo(group);

  const nm = formatNumber(coastNm, 1);
  const middle = near(middleOf([boat, coast]));
  const html = `<svg viewBox="0 0 48 48" class="${severity === 'critical' ? styles.pulsing : ''}" aria-label="${t(texts[severity])}">
    <path d="M24 5 45 42H3z" fill="${color}66" stroke="${color}" stroke-width="3" stroke-linejoin="round"/>
    <text x="24" y="38" text-anchor="middle" font-size="24" font-weight="700" fill="#fff">!</text></svg>`;
  const degrees = (value: number) => `${Math.round(value) % 360}°`;
  const rows = [
    [texts.coastDist, `${nm} nm`],
    [texts.coastBrg, degrees(bearing)],
    [texts.windFrom, degrees(fromDeg)],
    [texts.angle, degrees(offDownwind)],
  ] as const;
  marker(middle, {
    icon: divIcon({ className: '', html, iconSize: [iconPx, iconPx] }),
    zIndexOffset: 1000,
  })
    .bindTooltip(
      [
        `<b class="scaled" style="--scale: ${color}">⚠ ${t(texts[severity])}</b>`,
        t(texts.title),
        ...rows.map(([label, value]) => `${t(label)}: ${value}`),
      ].join('<br>'),
    )
    .addTo(group);
  const whose = { boat: null, chart: texts.ofChart, reckoning: texts.reckoned }[watched.of];
  tooltip({
    permanent: true,
    direction: 'right',
    offset: [iconPx / 2 + 4, 0],
    className: styles.warning,
  })
    .setLatLng(middle)
    .setContent(
      `<b class="scaled" style="--scale: ${color}">⚠ ${t(texts[severity]).toUpperCase()} — ${nm} NM</b>${whose ? `<br>${t(whose)}` : ''}`,
    )
    .addTo(group);
}
