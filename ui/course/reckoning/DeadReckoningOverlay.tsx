import { CRS, circle, circleMarker, type LayerGroup, latLng, polyline, tooltip } from 'leaflet';
import { useCallback, useMemo } from 'react';
import { METRES_PER_NM, unwrapLongitude } from '../../../common/sphere';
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
import { reckoning as texts } from '../texts';
import { usePlaceOnChart } from '../usePlaceOnChart';
import {
  courseMadeGood,
  DR_PROJECTION_MINUTES,
  doubtNm,
  projectDrPosition,
  type Reckoned,
  type Steered,
} from './deadReckoning';
import { steeredNow, useReckoning } from './useReckoning';

const COLOUR = '#a78bfa';
const LIGHT = '#c4b5fd';
const REDRAW_MS = 5000;
const SLOWEST_KN = 0.5;
const LABEL_PX = 50;
/** A younger fix is the present position. */
const LOST_MS = 30_000;

/** Where the boat is and will be without a satellite fix. */
export function DeadReckoningOverlay() {
  const t = useText();
  const tick = useNow(REDRAW_MS);
  const place = usePlaceOnChart();
  const zoom = useZoom();
  const hasAny = useReckoning((s) => s.reckoned !== null);
  const now = useMemo(() => (tick ? Date.now() : 0), [tick]);
  // Redrawn with the tick, not with each second.
  const { reckoned, isLost, steered } = useMemo(() => {
    const { reckoned } = useReckoning.getState();
    const isLost = reckoned !== null && now - reckoned.fix.at > LOST_MS;
    return { reckoned, isLost, steered: hasAny ? steeredNow(useBoat.getState(), !isLost, now) : null };
  }, [now, hasAny]);
  const reason = !reckoned
    ? t(texts.noPosition)
    : !steered
      ? isLost
        ? silence(reckoned, now, t)
        : t(texts.noSteering)
      : steered.speedKn < SLOWEST_KN
        ? t(texts.tooSlow)
        : null;
  useReportState(useMemo((): AnswerState | null => (reason ? { phase: 'nothing', reason } : null), [reason]));
  const draw = useCallback(
    (group: LayerGroup) => {
      if (reckoned) drawReckoning(group, { ...reckoned, ...place(reckoned) }, steered, { now, zoom }, t);
    },
    [reckoned, steered, now, zoom, place, t],
  );
  useLayerGroup(draw);
  return null;
}

const silence = ({ steeredAt }: Reckoned, now: number, t: TextLookup) =>
  t(texts.silent, { age: formatAge(now - steeredAt) });

function drawReckoning(
  group: LayerGroup,
  here: Reckoned,
  steered: Steered | null,
  { now, zoom }: { now: number; zoom: number },
  t: TextLookup,
) {
  const near = <T extends { lat: number; lng: number }>({ lat, lng }: T) => ({
    lat,
    lng: unwrapLongitude(lng, here.lng),
  });
  const lostMs = now - here.fix.at;
  const isLost = lostMs > LOST_MS;
  const doubt = (minutes: number) => doubtNm(here, isLost ? now : here.fix.at, minutes);
  const ring = (at: { lat: number; lng: number }, nm: number) =>
    circle(at, {
      radius: nm * METRES_PER_NM,
      color: COLOUR,
      weight: 1,
      opacity: 0.5,
      fillOpacity: 0.08,
      dashArray: '4 4',
      interactive: false,
    }).addTo(group);

  const { course, leeway } = steered ? courseMadeGood(steered) : { course: 0, leeway: 0 };
  const movement = steered && [
    `HDG: ${Math.round(steered.heading) % 360}° · ${isLost ? 'STW' : 'SOG'}: ${formatNumber(steered.speedKn, 1)} kts`,
    ...(leeway > 0.1
      ? [
          `<span class="scaled" style="--scale: #fbbf24">${t(texts.leeway)}: ${formatNumber(leeway, 1)}° · Eff: ${Math.round(course) % 360}°</span>`,
        ]
      : []),
  ];
  const start = circleMarker(here, { radius: 6, color: COLOUR, fillOpacity: 1 }).addTo(group);
  if (isLost) {
    const fix = near(here.fix);
    const age = { age: formatAge(lostMs) };
    polyline([fix, here], { color: COLOUR, weight: 2, opacity: 0.7, interactive: false }).addTo(group);
    circleMarker(fix, { radius: 4, color: COLOUR, fillOpacity: 0 })
      .bindTooltip([t(texts.start), t(texts.fixAge, age), position(here.fix)].join('<br>'))
      .addTo(group);
    ring(here, doubt(0));
    const words = [t(texts.estimated, age), ...(steered ? [] : [silence(here, now, t)])];
    // Beside the way ahead, whose points have labels of their own
    const isEastward = course > 0 && course < 180;
    tooltip({
      permanent: true,
      className: chartLabel.label,
      direction: isEastward ? 'left' : 'right',
      offset: [isEastward ? -16 : 16, 0],
    })
      .setLatLng(here)
      .setContent(words.join('<br>'))
      .addTo(group);
    start.bindTooltip(
      [...words, position(here), `± ${formatNumber(doubt(0), 2)} NM`, ...(movement ?? [])].join('<br>'),
    );
  } else start.bindTooltip([t(texts.start), ...(movement ?? [])].join('<br>'));

  if (!steered || steered.speedKn < SLOWEST_KN) return;
  const ahead = DR_PROJECTION_MINUTES.map((minutes) => ({
    minutes,
    at: near(projectDrPosition(here, course, steered.speedKn, minutes)),
  }));
  polyline([here, ...ahead.map(({ at }) => at)], {
    color: COLOUR,
    weight: 2,
    opacity: 0.7,
    dashArray: '6 6',
    interactive: false,
  }).addTo(group);
  let labelled = 0;
  for (const { minutes, at } of ahead) {
    const time = minutes < 60 ? `${minutes} min` : `${minutes / 60} h`;
    ring(at, doubt(minutes));
    circleMarker(at, { radius: 5, color: LIGHT, fillOpacity: 1, weight: 1 })
      .bindTooltip([`DR +${time}`, position(at), `± ${formatNumber(doubt(minutes), 2)} NM`].join('<br>'))
      .addTo(group);
    const aside = CRS.EPSG3857.latLngToPoint(latLng(at), zoom).distanceTo(
      CRS.EPSG3857.latLngToPoint(latLng(here), zoom),
    );
    if (aside - labelled < LABEL_PX) continue; // it would lie over the one before
    labelled = aside;
    tooltip({ permanent: true, direction: 'bottom', offset: [0, 6], className: chartLabel.label })
      .setLatLng(at)
      .setContent(`+${time}`)
      .addTo(group);
  }
}

const position = ({ lat, lng }: { lat: number; lng: number }) => formatPosition(lat, unwrapLongitude(lng, 0));
