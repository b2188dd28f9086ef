import {
  circle,
  circleMarker,
  type LayerGroup,
  type Map as LeafletMap,
  polygon,
  polyline,
  tooltip,
} from 'leaflet';
import { useCallback, useEffect } from 'react';
import { useMapEvents } from 'react-leaflet';
import { type LatLng, unwrapLongitude, unwrapPath } from '../../../common/sphere';
import { useContentLanguage } from '../../core/i18n/language';
import { type TextLookup, useText } from '../../core/i18n/texts';
import { notifyMove, POPUP } from '../../core/kit/chartRoom';
import { casedLine } from '../../core/map/casedLine';
import chartLabel from '../../core/map/chartLabel.module.css';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import { useReckoning } from '../../core/session/useReckoning';
import { formatClockTime, formatShortDistance } from '../formats';
import { mob } from '../texts';
import { type DriftDatum, ellipsePolygon } from './drift';
import { correctedTimeMs, markOf } from './mobEvent';
import { useManOverboard } from './useManOverboard';
import { useBoatNow, useMobSearch } from './useMobSearch';

const AMBER = '#fbbf24';
const BLUE = '#60a5fa';
const RED = '#ef4444';
const WHITE = '#ffffff';

/** A shorter drift isn't drawn: on the chart it would coincide with the mark. */
const SMALLEST_DRIFT_M = 5;

const LABEL_OFFSETS: Record<'top' | 'right' | 'bottom', [x: number, y: number]> = {
  top: [0, -8],
  right: [8, 0],
  bottom: [0, 8],
};

const label = (direction: keyof typeof LABEL_OFFSETS) => ({
  permanent: true,
  className: chartLabel.label,
  direction,
  offset: LABEL_OFFSETS[direction],
});

const southernmost = (outline: readonly LatLng[]) =>
  outline.reduce((south, point) => (point.lat < south.lat ? point : south));

/**
 * Draws the search for somebody overboard: in red the mark and the way back to it, in amber the drift and the search
 * area, in blue the search pattern.
 */
export function MobSearchLayer() {
  const t = useText();
  const language = useContentLanguage();
  const event = useManOverboard((s) => s.event);
  const search = useMobSearch();
  const boat = useBoatNow();
  const draw = useCallback(
    (group: LayerGroup, map: LeafletMap) => {
      const markPosition = event && markOf(event);
      if (!markPosition || !search) return;
      // Everything is drawn on the copy of the world that the chart shows, also across the date line.
      const nearLng = unwrapLongitude(markPosition.lng, map.getCenter().lng);
      const onChart = ({ lat, lng }: LatLng) => ({ lat, lng: unwrapLongitude(lng, nearLng) });
      const mark = onChart(markPosition);
      const { drift, markErrorM, searchPattern } = search;

      if (drift) {
        const datum = onChart({ lat: drift.datumLat, lng: drift.datumLng });
        const hasDrifted = drift.driftDistanceM > SMALLEST_DRIFT_M;
        const isUncertain = markErrorM > 0 || !drift.isWindKnown;
        if (hasDrifted || isUncertain) drawSearchArea(group, drift, datum, markErrorM, t);
        if (hasDrifted) drawDrift(group, mark, datum);
        if (searchPattern) drawPattern(group, datum, searchPattern);
      }
      const checkIn = event.checkIn && markOf(event.checkIn);
      if (event.checkIn && checkIn) {
        const time = formatClockTime(correctedTimeMs(event, event.checkIn.at), language);
        drawCheckIn(group, mark, onChart(checkIn), t(mob.lastCheckIn, { time }));
      }
      circle(mark, { radius: 50, color: RED, weight: 1 }).addTo(group);
      if (boat) casedLine([onChart(boat), mark], { color: RED, weight: 3, dashArray: '8 6' }).addTo(group);
      drawMark(group, mark);
      notifyMove();
    },
    [event, search, boat, t, language],
  );
  useLayerGroup(draw);
  const isReckoned = boat !== null && boat.fixAt !== null;
  useEffect(() => {
    useReckoning.setState({ isOwnShip: isReckoned });
    return () => useReckoning.setState({ isOwnShip: false });
  }, [isReckoned]);
  useMapEvents({ moveend: notifyMove });
  return null;
}

const outlineOf = (centre: LatLng, semiMajorM: number, semiMinorM: number, headingDeg: number) =>
  ellipsePolygon(centre, semiMajorM, semiMinorM, headingDeg).map(({ lat, lng }) => ({
    lat,
    lng: unwrapLongitude(lng, centre.lng),
  }));

function drawSearchArea(
  group: LayerGroup,
  drift: DriftDatum,
  datum: LatLng,
  markErrorM: number,
  t: TextLookup,
) {
  const { semiMajorM, semiMinorM, driftHeadingDeg, uncertaintyM, isWindKnown } = drift;
  const area = outlineOf(datum, semiMajorM, semiMinorM, driftHeadingDeg);
  polygon(area, { color: AMBER, weight: 2, dashArray: '6 4', fillOpacity: 0.1 }).addTo(group);
  // Boat, mark and area are at the right distance from each other, but may all be off by the error that they share.
  const shared = markErrorM > uncertaintyM ? outlineOf(datum, markErrorM, markErrorM, 0) : null;
  if (shared) polygon(shared, { color: RED, weight: 1, dashArray: '2 6', fill: false }).addTo(group);
  const notes = [
    markErrorM > 0 && t(mob.doubt, { doubt: formatShortDistance(markErrorM) }),
    !isWindKnown && t(mob.noWind),
  ].filter(Boolean);
  // Below the area, because "MOB" stands above the mark.
  const place = southernmost(shared ?? area);
  if (notes.length > 0) tooltip(label('bottom')).setContent(notes.join(' · ')).setLatLng(place).addTo(group);
}

function drawDrift(group: LayerGroup, mark: LatLng, datum: LatLng) {
  casedLine([mark, datum], { color: AMBER, weight: 2, dashArray: '2 6' }).addTo(group);
  circleMarker(datum, { radius: 6, color: AMBER, fillOpacity: 1 })
    .bindTooltip('DATUM', label('right'))
    .addTo(group);
}

/** The legs to sail, with every fourth turning point and the last one numbered. */
function drawPattern(group: LayerGroup, datum: LatLng, pattern: readonly LatLng[]) {
  const [, ...points] = unwrapPath([datum, ...pattern]);
  casedLine([datum, ...points], { color: BLUE, weight: 3 }).addTo(group);
  points.forEach((point, i) => {
    const dot = circleMarker(point, { radius: 3, color: BLUE, fillColor: WHITE, fillOpacity: 1 });
    if (i % 4 === 0 || i === points.length - 1) dot.bindTooltip(String(i + 1), label('top'));
    dot.addTo(group);
  });
}

/** The watchkeeper's last check-in: the fall was somewhere between there and the mark. */
function drawCheckIn(group: LayerGroup, mark: LatLng, checkIn: LatLng, text: string) {
  polyline([checkIn, mark], { color: RED, weight: 2, dashArray: '2 6' }).addTo(group);
  circleMarker(checkIn, { radius: 6, color: RED, fillColor: WHITE, fillOpacity: 1 })
    .bindTooltip(text, label('right'))
    .addTo(group);
}

function drawMark(group: LayerGroup, mark: LatLng) {
  const person = circleMarker(mark, { radius: 8, color: WHITE, weight: 2, fillColor: RED, fillOpacity: 1 })
    .bindTooltip('MOB', label('top'))
    .addTo(group);
  // Marked as a popup, so that no notice on the chart is placed over it.
  for (const part of [person, person.getTooltip()]) part?.getElement()?.setAttribute(POPUP, '');
}
