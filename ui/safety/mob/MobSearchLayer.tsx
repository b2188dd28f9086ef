import {
  circle,
  circleMarker,
  type LayerGroup,
  type Map as LeafletMap,
  polygon,
  polyline,
  tooltip,
} from 'leaflet';
import { useCallback } from 'react';
import { useMapEvents } from 'react-leaflet';
import { type LatLng, unwrapLongitude, unwrapPath } from '../../../common/sphere';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { notifyMove, POPUP } from '../../core/kit/chartRoom';
import { casedLine } from '../../core/map/casedLine';
import chartLabel from '../../core/map/chartLabel.module.css';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import { formatClockTime, formatShortDistance } from '../formats';
import { mob } from '../texts';
import { ellipsePolygon } from './drift';
import { byPresentClock, markOf } from './mobEvent';
import { useManOverboard } from './useManOverboard';
import { useBoatNow, useMobSearch } from './useMobSearch';

const AMBER = '#fbbf24';
const BLUE = '#60a5fa';
const RED = '#ef4444';
const WHITE = '#ffffff';

/** A drift that can't be told from the mark on the chart. */
const SMALLEST_DRIFT_M = 5;

const label = (direction: 'top' | 'right') => ({
  permanent: true,
  className: chartLabel.label,
  direction,
  offset: direction === 'top' ? ([0, -8] as [number, number]) : ([8, 0] as [number, number]),
});

const northOf = (outline: readonly LatLng[]) =>
  outline.reduce((north, point) => (point.lat > north.lat ? point : north));

/** Red is the mark and the way back to it, amber where somebody has drifted, blue the search to sail. */
export function MobSearchLayer() {
  const t = useText();
  const language = useContentLanguage();
  const event = useManOverboard((s) => s.event);
  const search = useMobSearch();
  const boat = useBoatNow();
  const draw = useCallback(
    (group: LayerGroup, map: LeafletMap) => {
      const mark = event && markOf(event);
      if (!mark || !search) return;
      // Everything stands on the copy of the world that the chart shows, also across 180 degrees.
      const near = unwrapLongitude(mark.lng, map.getCenter().lng);
      const place = ({ lat, lng }: LatLng) => ({ lat, lng: unwrapLongitude(lng, near) });
      const at = place(mark);
      const { drift, searchPattern } = search;

      if (drift && (drift.driftDistanceM > SMALLEST_DRIFT_M || drift.doubtM > 0 || !drift.isWindKnown)) {
        const datum = place({ lat: drift.datumLat, lng: drift.datumLng });
        const { semiMajorM, semiMinorM, driftHeadingDeg } = drift;
        const outline = ellipsePolygon(datum, semiMajorM, semiMinorM, driftHeadingDeg).map(place);
        const ellipse = polygon(outline, { color: AMBER, weight: 2, dashArray: '6 4', fillOpacity: 0.1 });
        ellipse.addTo(group);
        const notes = [
          drift.doubtM > 0 && t(mob.doubt, { doubt: formatShortDistance(drift.doubtM) }),
          !drift.isWindKnown && t(mob.noWind),
        ].filter(Boolean);
        if (notes.length > 0)
          tooltip(label('top')).setContent(notes.join(' · ')).setLatLng(northOf(outline)).addTo(group);
      }
      if (drift && drift.driftDistanceM > SMALLEST_DRIFT_M) {
        const datum = place({ lat: drift.datumLat, lng: drift.datumLng });
        casedLine([at, datum], { color: AMBER, weight: 2, dashArray: '2 6' }).addTo(group);
        circleMarker(datum, { radius: 6, color: AMBER, fillOpacity: 1 })
          .bindTooltip('DATUM', label('right'))
          .addTo(group);
      }
      if (drift && searchPattern) {
        const datum = place({ lat: drift.datumLat, lng: drift.datumLng });
        const [, ...points] = unwrapPath([datum, ...searchPattern]);
        casedLine([datum, ...points], { color: BLUE, weight: 3 }).addTo(group);
        points.forEach((point, i) => {
          const dot = circleMarker(point, { radius: 3, color: BLUE, fillColor: WHITE, fillOpacity: 1 });
          if (i % 4 === 0 || i === points.length - 1) dot.bindTooltip(String(i + 1), label('top'));
          dot.addTo(group);
        });
      }
      const checkedIn = event.checkIn && markOf(event.checkIn);
      if (event.checkIn && checkedIn) {
        const time = formatClockTime(byPresentClock(event, event.checkIn.at), language);
        polyline([place(checkedIn), at], { color: RED, weight: 2, dashArray: '2 6' }).addTo(group);
        circleMarker(place(checkedIn), { radius: 6, color: RED, fillColor: WHITE, fillOpacity: 1 })
          .bindTooltip(t(mob.lastCheckIn, { time }), label('right'))
          .addTo(group);
      }
      circle(at, { radius: 50, color: RED, weight: 1 }).addTo(group);
      if (boat) casedLine([place(boat), at], { color: RED, weight: 3, dashArray: '8 6' }).addTo(group);
      const person = circleMarker(at, { radius: 8, color: WHITE, weight: 2, fillColor: RED, fillOpacity: 1 })
        .bindTooltip('MOB', label('top'))
        .addTo(group);
      // No note of the chart lies over the place.
      for (const part of [person, person.getTooltip()]) part?.getElement()?.setAttribute(POPUP, '');
      notifyMove();
    },
    [event, search, boat, t, language],
  );
  useLayerGroup(draw);
  useMapEvents({ moveend: notifyMove });
  return null;
}
