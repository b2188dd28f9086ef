/*
 * Draws the International Space Station on the map as an icon with a dashed trail; the component
 * itself renders nothing. An effect adds each fresh answer from the position service to the trail,
 * and centres the chart once if `useStation` asks for it. A clock tick rechecks the age of the
 * newest position, so the drawing disappears and a failure is reported even when no new answer
 * arrives.
 */
import { divIcon, type LayerGroup, marker, polyline } from 'leaflet';
import { useCallback, useEffect, useMemo, useState } from 'react';
import { unwrapLongitude } from '../../common/sphere';
import { formatLatLng2 } from '../core/i18n/format';
import { useText } from '../core/i18n/texts';
import { useNow } from '../core/kit/useNow';
import { useCentreLongitude } from '../core/map/useChartView';
import { useLayerGroup } from '../core/map/useLayerGroup';
import type { AnswerState } from '../core/net/answer';
import { useReportState } from '../core/net/reportState';
import { useAnswer } from '../core/net/useAnswer';
import { showSea } from '../core/session/useFlyTo';
import { ISS_PATH, IssPosition, type IssPositionRecord, isStale, trailWith } from './issPosition';
import { spaceStation as texts } from './texts';
import { useStation } from './useStation';

const COLOUR = '#a78bfa';
const TICK_MS = 10_000;
/** Degrees to each side of the station. */
const SHOWN_DEG = 20;
/**
 * One shared array, so that `draw` keeps its identity from tick to tick while the trail is hidden.
 * A new `[]` in each render would make it change every time.
 */
const NO_TRAIL: readonly IssPositionRecord[] = [];

const ICON = `<svg width="24" height="24" viewBox="0 0 24 24" fill="none" stroke="${COLOUR}" stroke-width="2" stroke-linecap="round" aria-label="ISS" style="filter: drop-shadow(0 0 4px ${COLOUR})">
  <path d="M2 8v8M6 8v8M18 8v8M22 8v8M2 12h20"/><circle cx="12" cy="12" r="2" fill="${COLOUR}"/></svg>`;

/** Map layer: the position of the International Space Station, with its last positions as a trail. */
export function IssLayer() {
  const t = useText();
  const answer = useAnswer('spaceStation', ISS_PATH, IssPosition);
  const position = answer.phase === 'ready' ? answer.value : null;
  const [trail, setTrail] = useState(NO_TRAIL);
  const now = useNow(TICK_MS);
  useEffect(() => {
    if (!position || isStale(position, Date.now())) return;
    setTrail((before) => trailWith(before, position));
    // A stale answer has already returned above, which leaves the request pending. Clearing it
    // here lets later positions arrive without moving the chart again.
    if (!useStation.getState().centresNextPosition) return;
    useStation.setState({ centresNextPosition: false });
    showSea(position.lat, position.lng, SHOWN_DEG);
  }, [position]);
  const last = trail.at(-1) ?? null;
  // The end of the trail counts first, because a stale answer isn't added to it. The answer itself
  // counts only while the trail is empty.
  const isPositionStale = position !== null && isStale(last ?? position, now);
  useReportState(
    useMemo(
      (): AnswerState | null => (isPositionStale ? { phase: 'failed', reason: { text: texts.lost } } : null),
      [isPositionStale],
    ),
  );
  const centreLng = useCentreLongitude();
  const visibleTrail = isPositionStale ? NO_TRAIL : trail;
  const draw = useCallback(
    (group: LayerGroup) => {
      const current = visibleTrail.at(-1);
      if (!current) return;
      // The whole trail is moved by the same full turns, so the line stays unbroken. With the
      // chart centred on 170 and the station at -179, the shift is 360 and the station is drawn at
      // 181.
      const shift = unwrapLongitude(current.lng, centreLng) - current.lng;
      const onChart = visibleTrail.map(({ lat, lng }) => ({ lat, lng: lng + shift }));
      polyline(onChart, {
        color: COLOUR,
        weight: 1.5,
        opacity: 0.5,
        dashArray: '4 4',
        interactive: false,
      }).addTo(group);
      marker(onChart.at(-1) ?? current, {
        icon: divIcon({ className: '', html: ICON, iconSize: [24, 24] }),
        zIndexOffset: 2000,
      })
        .bindTooltip(
          [
            `<b class="scaled" style="--scale: ${COLOUR}">ISS</b>`,
            formatLatLng2(current.lat, unwrapLongitude(current.lng, 0)),
            t(texts.altitude, { km: current.altitudeKm }),
            t(texts.speed, { kmh: current.speedKmh }),
          ].join('<br>'),
          { direction: 'top', offset: [0, -14] },
        )
        .addTo(group);
    },
    [visibleTrail, centreLng, t],
  );
  useLayerGroup(draw);
  return null;
}
