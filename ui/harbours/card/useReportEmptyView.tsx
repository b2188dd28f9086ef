import { useMemo } from 'react';
import { boxContains, type LatLng } from '../../../common/sphere';
import { type Text, useText } from '../../core/i18n/texts';
import { useRestingView } from '../../core/map/useChartView';
import type { AnswerState } from '../../core/net/answer';
import { useReportState } from '../../core/net/reportState';

const REST_MS = 300;

/**
 * Shows `reason` at a layer's switch while the view contains none of `places`. Below the zoom level `fromZoom`, where the layer
 * doesn't draw them, nothing is reported. The layers' lists are incomplete, so the reason must say that there can be unlisted
 * places.
 */
export function useReportEmptyView(places: readonly LatLng[], fromZoom: number, reason: Text) {
  const t = useText();
  const view = useRestingView(REST_MS);
  const isEmpty = useMemo(
    () => view.zoom >= fromZoom && !places.some(({ lat, lng }) => boxContains(view, lat, lng)),
    [places, view, fromZoom],
  );
  const emptyState = useMemo(
    (): AnswerState => ({ phase: 'nothing', reason: t(reason), isViewEmpty: true }),
    [t, reason],
  );
  useReportState(isEmpty ? emptyState : null);
}
