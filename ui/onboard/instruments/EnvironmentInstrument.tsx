/*
 * Shows air pressure on a gauge with its trend, a small pressure curve, and the temperatures of
 * water and air. Readings arrive in pascal and kelvin and are converted to hPa and °C just before
 * display, with null passed through as unknown. The recorded pressure history feeds both the trend
 * and the curve, and the trend's colour is used for the gauge and the curve alike. During a
 * simulation the history is left out.
 */
import { formatNumber } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { Sparkline } from '../../core/kit/chart/Sparkline';
import { Tooltip } from '../../core/kit/Tooltip';
import { useNow } from '../../core/kit/useNow';
import { ifKnown, kelvinToCelsius, paToHpa } from '../signalk/units';
import { useAges, useReadings } from '../signalk/useReadings';
import { isSimulated, useSimulatedSignalK } from '../simulation/useSimulatedSignalK';
import { ArcGauge, type GaugeBand } from './ArcGauge';
import styles from './instruments.module.css';
import { instruments } from './instrumentTexts';
import { Instrument, Reading } from './Reading';
import { ofOneBarometer, type PressureSample, pressureTrendSymbol } from './scales';
import { useBarometer } from './useBarometer';

/**
 * The bands below repeat these two ends as plain numbers, so a new range needs new bands too. The
 * range is 70 hPa wide, and 29 % of it is 20.3, which puts the first limit at 1000.3.
 */
const BARO_GAUGE_MIN_HPA = 980;
const BARO_GAUGE_MAX_HPA = 1050;

/** The limits between the colours are at 29, 43 and 57 % of the scale. */
const BAROMETER_BANDS: readonly GaugeBand[] = [
  { from: 980, to: 1000.3, colour: '#ef4444' },
  { from: 1000.3, to: 1010.1, colour: '#f97316' },
  { from: 1010.1, to: 1019.9, colour: '#eab308' },
  { from: 1019.9, to: 1050, colour: '#22c55e' },
];

/**
 * The trend depends on the present time as well as on the samples, so it is worked out again each
 * minute even if the pressure stays the same.
 */
const TREND_STEP_MS = 60_000;
const NO_PRESSURES: readonly PressureSample[] = [];

/** Air pressure with its trend, and the temperatures of water and air. */
export function EnvironmentInstrument() {
  const t = useText();
  // Selected one by one, because the wind in the same group changes several times a second.
  const outsidePressure = useReadings(({ environment }) => environment.outsidePressure);
  const waterTemperature = useReadings(({ environment }) => environment.waterTemperature);
  const outsideTemperature = useReadings(({ environment }) => environment.outsideTemperature);
  const ages = useAges();
  const now = useNow(TREND_STEP_MS);
  const measured = useBarometer();
  // Samples recorded from the real barometer say nothing about a simulated pressure, so the
  // simulation gets an empty history. That also hides the curve, which needs more than two
  // samples.
  const history = useSimulatedSignalK(isSimulated) ? NO_PRESSURES : ofOneBarometer(measured);
  const trend = pressureTrendSymbol(outsidePressure, history, now);
  // A null temperature stays null, and Reading then shows its placeholder. 288.15 K becomes 15.0.
  const temperature = (kelvin: number | null) =>
    ifKnown(kelvin, (value) => formatNumber(kelvinToCelsius(value), 1));
  return (
    <Instrument title={t(instruments.environment)}>
      <div className={`${styles.side} ${styles.air}`}>
        <Tooltip content={t(instruments.baroTooltip)} position="top">
          <div>
            <ArcGauge
              value={ifKnown(outsidePressure, paToHpa)}
              min={BARO_GAUGE_MIN_HPA}
              max={BARO_GAUGE_MAX_HPA}
              parts={7}
              unit={`hPa ${trend.symbol}`}
              colour={trend.colour}
              bands={BAROMETER_BANDS}
              age={ages['environment.outside.pressure']}
            />
          </div>
        </Tooltip>
        <div className={styles.courses}>
          {history.length > 2 && (
            <PressureChart history={history.map(({ pascal }) => paToHpa(pascal))} colour={trend.colour} />
          )}
          <Reading
            label={t(instruments.waterTemp)}
            tooltip={t(instruments.waterTempTooltip)}
            value={temperature(waterTemperature)}
            unit="°C"
            age={ages['environment.water.temperature']}
          />
          <Reading
            label={t(instruments.airTemp)}
            tooltip={t(instruments.airTempTooltip)}
            value={temperature(outsideTemperature)}
            unit="°C"
            age={ages['environment.outside.temperature']}
          />
        </div>
      </div>
    </Instrument>
  );
}

/** A curve of the air pressure in the last three hours, with a margin of 2 hPa above and below. */
function PressureChart({ history, colour }: { history: readonly number[]; colour: string }) {
  // Pressures from 1012 to 1015 give a domain of 1010 to 1017. The margin also keeps a steady
  // pressure from giving a domain of zero height. The history must not be empty, since the minimum
  // of nothing is Infinity; the caller's length check ensures this.
  const domain = [Math.min(...history) - 2, Math.max(...history) + 2] as const;
  return (
    <div className={styles.pressures}>
      <Sparkline values={history} domain={domain} height={28} colour={colour} isFilled />
    </div>
  );
}
