/*
 * Highlights one leg on the map and renders no elements of its own. The leg's indexes cut the same
 * stretch from the route's track twice: an effect moves the chart to it, and a drawing callback
 * fills a layer group with the line and its label. A wait is shown as a place and gets no line
 * here.
 */
import { type LayerGroup, marker, polyline } from 'leaflet';
import { useCallback, useEffect } from 'react';
import { chartLine } from '../../../common/sphere';
import { formatSailSegmentDuration } from '../../core/i18n/durations';
import { formatNumber } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { casedLine } from '../../core/map/casedLine';
import { useCentreLongitude } from '../../core/map/useChartView';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import { showPlace, showWay } from '../../core/session/useFlyTo';
import { type IsochroneResult, trackOf } from '../isochroneResult';
import { sailsText } from '../sailPlan/sailPlan';
import { useLegOf } from '../sailPlan/useShownLeg';
import { sailPlan as texts } from '../texts';
import { chartLabel, chartProjection } from './isochroneMarks';

/** Highlights the selected leg of the sail plan, and moves the chart to it. */
export function ShownLeg({ result }: { result: IsochroneResult }) {
  const t = useText();
  const leg = useLegOf(result.optimizedRoute);
  const centreLng = useCentreLongitude();
  // The centre longitude stays out of the dependencies, so that moving the chart doesn't trigger
  // another flight to the leg.
  useEffect(() => {
    // `endIndex` is inclusive, hence the 1: a leg from 3 to 5 gives the points 3, 4 and 5.
    const way = leg && trackOf(result.optimizedRoute).slice(leg.startIndex, leg.endIndex + 1);
    if (leg?.sail.pointOfSail === 'waiting' && way?.[0]) showPlace(way[0].lat, way[0].lng);
    else if (way) showWay(way);
  }, [leg, result.optimizedRoute]);
  const draw = useCallback(
    (group: LayerGroup) => {
      if (!leg || leg.sail.pointOfSail === 'waiting') return; // a wait has its own mark
      const stretch = trackOf(result.optimizedRoute).slice(leg.startIndex, leg.endIndex + 1);
      const { sail, avgTws, avgTwa, distanceNm, durationHours } = leg;
      // The projection depends on the chart's centre, so the line is built again in the copy of
      // the world that is in view.
      const line = chartLine(stretch).map(chartProjection(result, centreLng));
      // The wide, faint band is added first, so that the cased line lies on top of it.
      polyline(line, { color: sail.color, weight: 16, opacity: 0.35, interactive: false }).addTo(group);
      casedLine(line, { color: sail.color, weight: 5, interactive: false }).addTo(group);
      const labelLines = [
        t(sailsText(sail.label)),
        `${avgTws.toFixed(0)} kts · ${t(texts[sail.pointOfSail])} ${avgTwa.toFixed(0)}°`,
        `${formatNumber(distanceNm, 1)} NM · ${formatSailSegmentDuration(durationHours)}`,
      ];
      // The middle by count of points, not by distance: index 2 of five points, but the end of a
      // line with two. An empty line has none and gets no label.
      const middle = line[Math.floor(line.length / 2)];
      if (middle)
        marker(middle, {
          icon: chartLabel(sail.color, labelLines, [-16, 20]),
          interactive: false,
          zIndexOffset: 2000,
        }).addTo(group);
    },
    [leg, result, centreLng, t],
  );
  useLayerGroup(draw);
  return null;
}
