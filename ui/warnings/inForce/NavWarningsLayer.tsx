import { useCallback, useEffect, useMemo } from 'react';
import type { LatLngPair } from '../../../common/sphere';
import { useText } from '../../core/i18n/texts';
import { PlacesLayer } from '../../core/map/places/PlacesLayer';
import type { Place, PlaceTable } from '../../core/map/places/place';
import { useRestingView } from '../../core/map/useChartView';
import { useReportState } from '../../core/net/reportState';
import { WARNING_SOURCES } from '../sources/navWarningSources';
import { nav as startTexts } from '../texts';
import { nav } from '../warningsTexts';
import { coverageOf } from './coverage';
import { refresh } from './loadNavWarnings';
import { type NavWarning, SEVERITIES } from './navWarning';
import { SEVERITY_LOOK } from './severityLook';
import { useNavWarnings } from './useNavWarnings';
import { useShownWarnings } from './useShownWarnings';
import { WarningFacts } from './WarningFacts';

interface WarningMark extends Place {
  warning: NavWarning;
}

const SIZES: readonly [belowZoom: number, px: number][] = [
  [6, 18],
  [8, 22],
  [10, 28],
];

const TABLE: PlaceTable<WarningMark> = {
  title: startTexts.navWarnings,
  kinds: SEVERITY_LOOK,
  atMost: () => Number.POSITIVE_INFINITY, // no warning is ever left out
  sizePx: (zoom) => SIZES.find(([below]) => zoom < below)?.[1] ?? 34,
  facts: ({ warning }) => [warning.description.split('\n')[0]?.slice(0, 80) ?? ''],
};

/** A mark at each position of a warning, and an outline around each of its areas. */
function marksOf(warning: NavWarning): WarningMark[] {
  const { id, title, severity, places, areas } = warning;
  const mark = { name: title, kind: severity, isDanger: true, rank: -SEVERITIES.indexOf(severity), warning };
  const outlined = areas.map((corners, i) => {
    const ring = corners.map(({ lat, lng }): LatLngPair => [lat, lng]);
    const [lat, lng] = ring[0] as LatLngPair;
    return { ...mark, id: `${id} area ${i}`, lat, lng, area: [ring] };
  });
  return [...outlined, ...places.map(({ lat, lng }, i) => ({ ...mark, id: `${id} ${i}`, lat, lng }))];
}

const SETTLE_MS = 300;

/** Draws the navigational warnings that have positions. */
export function NavWarningsLayer() {
  const { filtered } = useShownWarnings();
  const marks = useMemo(() => filtered.flatMap(marksOf), [filtered]);
  return (
    <>
      <Coverage />
      <PlacesLayer table={TABLE} places={marks}>
        {({ warning }) => <WarningFacts warning={warning} />}
      </PlacesLayer>
    </>
  );
}

/**
 * Reports whether the sources cover the waters in view, so that an empty chart isn't taken for a clear sea. The result
 * is shown at the chart's edge and in the panel.
 */
function Coverage() {
  const t = useText();
  const view = useRestingView(SETTLE_MS);
  const lists = useNavWarnings((s) => s.lists);
  const state = useMemo(() => {
    const sources = WARNING_SOURCES.flatMap(({ id, ...source }) => {
      const list = lists[id];
      return list ? [{ ...source, list }] : [];
    });
    return coverageOf(view, sources, { none: t(nav.noSource), partly: t(nav.partly) });
  }, [view, lists, t]);
  const retry = useCallback(() => void refresh(), []);
  useReportState(state, retry);
  useEffect(() => {
    useNavWarnings.setState({ onChart: state });
    return () => useNavWarnings.setState({ onChart: null });
  }, [state]);
  return null;
}
