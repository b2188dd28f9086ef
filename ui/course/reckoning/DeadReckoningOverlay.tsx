import { CRS, circle, circleMarker, type LayerGroup, latLng, polyline, tooltip } from 'leaflet';
import { useCallback, useMemo } from 'react';
import { type LatLng, METRES_PER_NM, unwrapLongitude } from '../../../common/sphere';
import { formatAge } from '../../core/i18n/durations';
import { formatNumber, formatPosition } from '../../core/i18n/format';
import { type TextLookup, useText } from '../../core/i18n/texts';
import { useNow } from '../../core/kit/useNow';
import chartLabel from '../../core/map/chartLabel.module.css';
import { useZoom } from '../../core/map/useChartView';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import type { AnswerState } from '../../core/net/answer';
import { useReportState } from '../../core/net/reportState';
import { useBoat } from '../../core/session/useBoat';
import { type Reckoned, useReckoning } from '../../core/session/useReckoning';
import { reckoning as texts } from '../texts';
import { usePlaceOnChart } from '../usePlaceOnChart';
import {
  courseThroughWater,
  DR_PROJECTION_MINUTES,
  type Drift,
  movementOverGround,
  positionUncertaintyNm,
  projectDrPosition,
  type Steered,
  uncertaintyNm,
} from './deadReckoning';
import { steeredNow } from './openReckoning';

const COLOUR = '#a78bfa';
const LIGHT_COLOUR = '#c4b5fd';
const REDRAW_MS = 5000;
const SLOWEST_KN = 0.5;
const LABEL_PX = 50;
/** Age above which the last fix counts as lost. */
const LOST_MS = 30_000;

/** The chart layer "Dead Reckoning": where the boat is without a satellite fix, and where it will be in the next hour. */
export function DeadReckoningOverlay() {
  const t = useText();
  const tick = useNow(REDRAW_MS);
  const place = usePlaceOnChart();
  const zoom = useZoom();
  const hasReckoning = useReckoning((s) => s.reckoned !== null);
  const now = useMemo(() => (tick ? Date.now() : 0), [tick]); // `tick` is rounded down, by up to five seconds
  // Read from the store at each tick: the reckoning changes every second, which would redraw too often.
  const { reckoned, isLost, steered } = useMemo(() => {
    const { reckoned } = useReckoning.getState();
    const isLost = reckoned !== null && now - reckoned.fix.at > LOST_MS;
    const steered = hasReckoning ? steeredNow(useBoat.getState(), isLost ? reckoned : null, now) : null;
    return { reckoned, isLost, steered };
  }, [now, hasReckoning]);
  const reason = stopReasonText(reckoned, isLost, steered, now, t);
  useReportState(useMemo((): AnswerState | null => (reason ? { phase: 'nothing', reason } : null), [reason]));
  const draw = useCallback(
    (group: LayerGroup) => {
      if (reckoned) drawReckoning(group, { ...reckoned, ...place(reckoned) }, steered, { now, zoom, t });
    },
    [reckoned, steered, now, zoom, place, t],
  );
  useLayerGroup(draw);
  return null;
}

/** Why dead reckoning can't continue; null while it runs. */
function stopReasonText(
  reckoned: Reckoned | null,
  isLost: boolean,
  steered: Steered | null,
  now: number,
  t: TextLookup,
): string | null {
  if (!reckoned) return t(texts.noPosition);
  if (!steered) return isLost ? notSteeredText(reckoned, now, t) : t(texts.noSteering);
  return steered.speedKn < SLOWEST_KN ? t(texts.tooSlow) : null;
}

const notSteeredText = ({ steeredAt }: Reckoned, now: number, t: TextLookup) =>
  t(texts.notSteered, { age: formatAge(now - steeredAt) });

const positionText = ({ lat, lng }: LatLng) => formatPosition(lat, unwrapLongitude(lng, 0));

interface View {
  now: number;
  zoom: number;
  t: TextLookup;
}

function drawReckoning(group: LayerGroup, reckoned: Reckoned, steered: Steered | null, view: View) {
  const { now, t } = view;
  const isLost = now - reckoned.fix.at > LOST_MS;
  const movement = steered ? movementLines(steered, isLost, t) : [];
  const { course } = steered ? movementOverGround(steered) : { course: 0 };
  const boat = circleMarker(reckoned, { radius: 6, color: COLOUR, fillOpacity: 1 }).addTo(group);
  if (isLost) {
    const estimate = drawEstimate(group, reckoned, course, steered !== null, view);
    boat.bindTooltip([...estimate, ...movement].join('<br>'));
  } else boat.bindTooltip([t(texts.start), ...movement].join('<br>'));
  if (steered && steered.speedKn >= SLOWEST_KN) drawPositionsAhead(group, reckoned, steered, view);
}

/** "↗ 1.2 kts 90°", or the speed that an unknown current may have. */
const currentText = ({ speedKn, toDeg, errorKn }: Drift, t: TextLookup) =>
  speedKn > 0
    ? `↗ ${formatNumber(speedKn, 1)} kts ${Math.round(toDeg) % 360}°`
    : t(texts.currentUnknown, { speed: formatNumber(errorKn, 0) });

/** Heading, speed, leeway and current, as lines of a tooltip. */
function movementLines(steered: Steered, isLost: boolean, t: TextLookup): string[] {
  const { course, leeway } = courseThroughWater(steered);
  const { current } = steered;
  const speedName = isLost ? 'STW' : 'SOG';
  const lines = [
    `HDG: ${Math.round(steered.heading) % 360}° · ${speedName}: ${formatNumber(steered.speedKn, 1)} kts`,
  ];
  if (leeway > 0.1) {
    const text = `${t(texts.leeway)}: ${formatNumber(leeway, 1)}° · Eff: ${Math.round(course) % 360}°`;
    lines.push(`<span class="scaled" style="--scale: #fbbf24">${text}</span>`);
  }
  if (current) lines.push(currentText(current, t));
  return lines;
}

/** A circle within which the boat is. */
const drawUncertainty = (group: LayerGroup, centre: LatLng, radiusNm: number) =>
  circle(centre, {
    radius: radiusNm * METRES_PER_NM,
    color: COLOUR,
    weight: 1,
    opacity: 0.5,
    fillOpacity: 0.08,
    dashArray: '4 4',
    interactive: false,
  }).addTo(group);

/** Draws the way from the last fix to the estimated position. Returns the lines of the boat's tooltip. */
function drawEstimate(
  group: LayerGroup,
  reckoned: Reckoned,
  course: number,
  isSteered: boolean,
  { now, t }: View,
): string[] {
  const { fix } = reckoned;
  const fixOnChart = { lat: fix.lat, lng: unwrapLongitude(fix.lng, reckoned.lng) };
  const age = { age: formatAge(now - fix.at) };
  const radiusNm = positionUncertaintyNm(reckoned, now);
  polyline([fixOnChart, reckoned], { color: COLOUR, weight: 2, opacity: 0.7, interactive: false }).addTo(
    group,
  );
  circleMarker(fixOnChart, { radius: 4, color: COLOUR, fillOpacity: 0 })
    .bindTooltip([t(texts.start), t(texts.fixAge, age), positionText(fix)].join('<br>'))
    .addTo(group);
  drawUncertainty(group, reckoned, radiusNm);
  const label = [t(texts.estimated, age), ...(isSteered ? [] : [notSteeredText(reckoned, now, t)])];
  // The label is on the side away from the positions ahead, which have labels of their own.
  const isEastward = course > 0 && course < 180;
  tooltip({
    permanent: true,
    className: chartLabel.label,
    direction: isEastward ? 'left' : 'right',
    offset: [isEastward ? -16 : 16, 0],
  })
    .setLatLng(reckoned)
    .setContent(label.join('<br>'))
    .addTo(group);
  return [...label, positionText(reckoned), `± ${formatNumber(radiusNm, 2)} NM`];
}

/** Draws where the boat will be in 5 minutes to an hour, with the uncertainty. */
function drawPositionsAhead(group: LayerGroup, reckoned: Reckoned, steered: Steered, { now, zoom }: View) {
  const { course, speedKn } = movementOverGround(steered);
  const isLost = now - reckoned.fix.at > LOST_MS;
  const uncertaintyNowNm = isLost ? positionUncertaintyNm(reckoned, now) : uncertaintyNm(0);
  const ahead = DR_PROJECTION_MINUTES.map((minutes) => {
    const { lat, lng } = projectDrPosition(reckoned, course, speedKn, minutes);
    return { minutes, position: { lat, lng: unwrapLongitude(lng, reckoned.lng) } };
  });
  polyline([reckoned, ...ahead.map(({ position }) => position)], {
    color: COLOUR,
    weight: 2,
    opacity: 0.7,
    dashArray: '6 6',
    interactive: false,
  }).addTo(group);
  const pixelOf = (position: LatLng) => CRS.EPSG3857.latLngToPoint(latLng(position), zoom);
  let lastLabelPx = 0;
  for (const { minutes, position } of ahead) {
    const time = minutes < 60 ? `${minutes} min` : `${minutes / 60} h`;
    const radiusNm = uncertaintyNowNm + uncertaintyNm(minutes, steered.current?.errorKn) - uncertaintyNm(0);
    drawUncertainty(group, position, radiusNm);
    circleMarker(position, { radius: 5, color: LIGHT_COLOUR, fillOpacity: 1, weight: 1 })
      .bindTooltip([`DR +${time}`, positionText(position), `± ${formatNumber(radiusNm, 2)} NM`].join('<br>'))
      .addTo(group);
    const distancePx = pixelOf(position).distanceTo(pixelOf(reckoned));
    if (distancePx - lastLabelPx < LABEL_PX) continue; // the label would cover the last one
    lastLabelPx = distancePx;
    tooltip({ permanent: true, direction: 'bottom', offset: [0, 6], className: chartLabel.label })
      .setLatLng(position)
      .setContent(`+${time}`)
      .addTo(group);
  }
}
