import type { ReactNode } from 'react';
import type { LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { formatLatLng, formatNumber, formatWithUnit } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { Figures } from '../../core/kit/Figures';
import { Section } from '../../core/kit/Panel';
import { Empty, Failed, Waiting } from '../../core/kit/phases';
import { Notice, type Signal, signalIcon } from '../../core/kit/signals';
import { useNow } from '../../core/kit/useNow';
import { useOfflineStatus } from '../../core/net/useOfflineStatus';
import { departures } from '../../routing/texts';
import { useLoadedWeatherForWarnings, usePlaceForecasts } from '../../weather/at/useWeatherAt';
import { WeatherOrigins } from '../../weather/at/WeatherOrigins';
import { allowsAllClear } from '../../weather/at/weatherAt';
import { PressureSparkline } from './PressureSparkline';
import {
  type PressureTendencySummary,
  type PressureTrend,
  pressureChangeSignal,
  pressureTendencyAt,
  pressureTrendArrow,
  pressureTrendClass,
} from './pressureTrend';
import { barometric } from './texts';

const STEP_MS = 60_000;

interface WaypointBarometricTrendProps extends LatLng {
  /** The dangerous fall of the pressure that is forecast on the way; else null. */
  fallAhead: string | null;
  /** By how much the boat's own barometer has fallen here within three hours. */
  measuredFallHpa: number;
}

/** The pressure trend at the start of a passage. */
export function WaypointBarometricTrend({ lat, lng, ...falls }: WaypointBarometricTrendProps) {
  const t = useText();
  const { phase, retry } = usePlaceForecasts([{ lat, lng }]);
  const isOffline = useOfflineStatus((s) => !s.online);
  const onHand = useLoadedWeatherForWarnings();
  const summary = pressureTendencyAt(onHand, { lat, lng }, useNow(STEP_MS));
  const place = formatLatLng(lat, lng, 2);
  return (
    <Section title={t(barometric.title)} note={place}>
      {summary ? (
        <BarometricTrendCard summary={summary} {...falls} />
      ) : phase === 'loading' ? (
        <Waiting>{t(barometric.loading, { place })}</Waiting>
      ) : phase === 'failed' ? (
        <Failed isOffline={isOffline} title={t(barometric.failed)} onRetry={retry} />
      ) : (
        <Empty>{t(barometric.noPressure)}</Empty>
      )}
    </Section>
  );
}

const TREND_SIGNAL: Record<PressureTrend, Signal> = {
  fallingVeryRapidly: 'danger',
  fallingRapidly: 'danger',
  fallingSlowly: 'warn',
  steady: 'good',
  risingSlowly: 'good',
  risingRapidly: 'warn',
};

/** A barometer on board may fall by so much more than the forecast without a word. */
const UNTOLD_HPA = 1;

/** Card with the current pressure, its changes over the last 3, 6 and 12 hours, and the weather that the trend suggests. */
function BarometricTrendCard({
  summary,
  fallAhead,
  measuredFallHpa,
}: Omit<WaypointBarometricTrendProps, keyof LatLng> & { summary: PressureTendencySummary }) {
  const t = useText();
  const { currentPressure, trend3h, trend6h, trend12h, sparklineValues } = summary;
  const unit = t(barometric.unit);
  const trend = trend3h === null ? null : pressureTrendClass(trend3h);
  const signal = trend && TREND_SIGNAL[trend];
  const isFallUntold = measuredFallHpa > Math.max(0, -(trend3h ?? 0)) + UNTOLD_HPA;
  const isOld = !allowsAllClear(currentPressure, useNow(HOUR_MS));
  return (
    <>
      <Figures
        figures={[
          { label: t(barometric.current), value: formatNumber(currentPressure.value, 1), unit },
          { label: formatWithUnit(3, 'h'), unit, ...changeFigure(trend3h) },
          { label: formatWithUnit(6, 'h'), unit, ...changeFigure(trend6h) },
          { label: formatWithUnit(12, 'h'), unit, ...changeFigure(trend12h) },
        ]}
      />
      <PressureSparkline values={sparklineValues} />
      {signal && !((isOld || fallAhead || isFallUntold) && signal === 'good') && (
        <Notice signal={signal}>{t(barometric[trend])}</Notice>
      )}
      {isFallUntold && <Notice signal="warn">{t(barometric.measuredFall, { fall: measuredFallHpa })}</Notice>}
      {fallAhead && <Notice signal="warn">{fallAhead}</Notice>}
      {isOld && <Notice signal="warn">{t(departures.oldWeather)}</Notice>}
      <WeatherOrigins values={[currentPressure]} />
    </>
  );
}

function changeFigure(change: number | null): { value: string | null; icon?: ReactNode } {
  if (change === null) return { value: null };
  const signal = pressureChangeSignal(change);
  const Icon = signalIcon[signal];
  return {
    value: `${pressureTrendArrow(change)} ${change >= 0 ? '+' : ''}${formatNumber(change, 1)}`,
    icon: signal === 'good' ? undefined : <Icon size={16} color={`var(--${signal})`} aria-hidden />,
  };
}
