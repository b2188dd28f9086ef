import { circleMarker, type LayerGroup, marker, polyline } from 'leaflet';
import { useCallback, useMemo } from 'react';
import { chartLine, unwrapLongitude } from '../../../common/sphere';
import { formatNumber, formatWithUnit } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { common } from '../../core/kit/texts';
import { useNow } from '../../core/kit/useNow';
import { escapeHtml } from '../../core/map/markup';
import { useCentreLongitude } from '../../core/map/useChartView';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import { useReportState } from '../../core/net/reportState';
import { useLoadedWeatherForWarnings } from '../../weather/at/useWeatherAt';
import { chartLabel, type ToChart } from '../chart/isochroneMarks';
import { hasPassed } from '../departures/departureTimes';
import { ensembleOnBoard } from '../departures/weatherOnBoard';
import { ensembleRouting as texts } from '../texts';
import { useIsochroneRouting } from '../useIsochroneRouting';

const ENSEMBLE_ROUTE_COLORS = [
  '#60a5fa',
  '#34d399',
  '#fbbf24',
  '#f87171',
  '#a78bfa',
  '#fb923c',
  '#2dd4bf',
  '#e879f9',
] as const;
const CONFIDENCE_COLORS = { high: '#4ade80', medium: '#fbbf24', low: '#f87171' } as const;

function ensembleRiskColor(probability: number): string {
  if (probability > 0.5) return '#ef4444';
  if (probability > 0.2) return '#f97316';
  return probability > 0.05 ? '#fbbf24' : '#4ade80';
}

const percent = (share: number) => formatWithUnit(100 * share, '%', 0);

/** Draws the route for each member of the ensemble forecast, and marks where some members have more than 25 knots of wind. */
export function EnsembleRoutesLayer() {
  const t = useText();
  const centreLng = useCentreLongitude();
  const result = useIsochroneRouting((s) => s.result);
  const onHand = useLoadedWeatherForWarnings();
  const bundle = result && ensembleOnBoard(result.ensemble, result.optimizedRoute, onHand);
  const now = useNow(60_000);
  const isPast = result !== null && hasPassed(result.config, now);
  const missing = !bundle ? texts.none : isPast ? texts.passed : null;
  useReportState(useMemo(() => missing && { phase: 'nothing', reason: t(missing) }, [missing, t]));
  const draw = useCallback(
    (group: LayerGroup) => {
      const start = bundle?.routes[0]?.points[0];
      if (!bundle || !start || isPast) return;
      const near = unwrapLongitude(start.lng, centreLng);
      const toChart: ToChart = ({ lat, lng }) => [lat, unwrapLongitude(lng, near)];
      for (const [i, { points, memberIndex, totalTimeHours, maxWind, maxWave }] of bundle.routes.entries()) {
        const tooltipLines = [
          `<b>${escapeHtml(t(texts.member))} ${memberIndex} — ${formatWithUnit(totalTimeHours, 'h', 1)}</b>`,
          `${escapeHtml(t(texts.maxWind))}${t(common.colon)} ${maxWind.toFixed(0)} kts · Hs: ${formatWithUnit(maxWave, 'm', 1)}`,
        ];
        const color = ENSEMBLE_ROUTE_COLORS[i % ENSEMBLE_ROUTE_COLORS.length];
        polyline(chartLine(points).map(toChart), { color, weight: 2, opacity: 0.5, dashArray: '8 4' })
          .bindTooltip(tooltipLines.join('<br>'), { sticky: true })
          .addTo(group);
      }
      for (const sample of bundle.riskMetrics) {
        const { pWind25, pWind35, windSpread, meanWind } = sample;
        if (pWind25 < 0.01 && pWind35 < 0.01) continue;
        const tooltipLines = [
          `<b>P(&gt;25 kts): ${percent(pWind25)}<br>P(&gt;35 kts): ${percent(pWind35)}</b>`,
          `${escapeHtml(t(texts.windSpread))}${t(common.colon)} ${formatNumber(windSpread, 1)} kts`,
          `${escapeHtml(t(texts.meanWind))}${t(common.colon)} ${formatNumber(meanWind, 1)} kts`,
        ];
        circleMarker(toChart(sample), {
          radius: 6 + 10 * Math.max(pWind25, pWind35),
          color: '#0a1628',
          weight: 1,
          fillColor: ensembleRiskColor(pWind35 > 0 ? pWind35 : pWind25),
          fillOpacity: 0.6,
        })
          .bindTooltip(tooltipLines.join('<br>'), { sticky: true })
          .addTo(group);
      }
      const { confidence, midpointSpreadNm, minTimeHours, maxTimeHours } = bundle.spread;
      const middle = bundle.riskMetrics[Math.floor(bundle.riskMetrics.length / 2)] ?? start;
      const badge = [
        t(texts[confidence]),
        `Δ${midpointSpreadNm.toFixed(0)} NM`,
        `${minTimeHours.toFixed(0)}-${formatWithUnit(maxTimeHours, 'h', 0)}`,
        `${bundle.routes.length} ${t(texts.members)}`,
      ];
      const abovePlace: [number, number] = [-16, 24];
      const icon = chartLabel(CONFIDENCE_COLORS[confidence], badge.join(' · '), abovePlace);
      marker(toChart(middle), { icon, interactive: false, zIndexOffset: 1000 }).addTo(group);
    },
    [bundle, isPast, centreLng, t],
  );
  useLayerGroup(draw);
  return null;
}
