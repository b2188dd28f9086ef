import { memo, useState } from 'react';
import { useText } from '../../core/i18n/texts';
import { Tooltip } from '../../core/kit/Tooltip';
import type { EnvironmentReadings } from '../signalk/instrumentSnapshot';
import type { Ages } from '../signalk/readingAge';
import { kelvinToCelsius, known, paToHpa } from '../signalk/units';
import { instruments } from '../texts';
import { ArcGauge, type GaugeBand } from './ArcGauge';
import styles from './instruments.module.css';
import { Instrument, Reading } from './Reading';
import { pressureTrendSymbol, withPressure } from './scales';

const BARO_GAUGE_MIN_HPA = 980;
const BARO_GAUGE_MAX_HPA = 1050;

const BAROMETER_BANDS: readonly GaugeBand[] = [
  { from: 980, to: 1000.3, colour: '#ef4444' },
  { from: 1000.3, to: 1010.1, colour: '#f97316' },
  { from: 1010.1, to: 1019.9, colour: '#eab308' },
  { from: 1019.9, to: 1050, colour: '#22c55e' },
];

type EnvironmentInstrumentProps = Pick<
  EnvironmentReadings,
  'outsidePressure' | 'waterTemperature' | 'outsideTemperature'
> & { ages: Ages };

/** Takes the three values alone: the wind in their group changes ten times a second. */
export function EnvironmentInstrument(props: EnvironmentInstrumentProps) {
  const { outsidePressure, ages } = props;
  const t = useText();
  const [kept, setKept] = useState<readonly number[]>([]);
  const history = withPressure(kept, outsidePressure);
  if (history !== kept) setKept(history);
  const trend = pressureTrendSymbol(outsidePressure, history);
  const temperature = (kelvin: number | null) => known(kelvin, (value) => kelvinToCelsius(value).toFixed(1));
  return (
    <Instrument title={t(instruments.environment)}>
      <div className={styles.side}>
        <Tooltip content={t(instruments.baroTooltip)} position="top">
          <div>
            <ArcGauge
              value={known(outsidePressure, paToHpa)}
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
          {history.length > 2 && <PressureChart history={history.map(paToHpa)} colour={trend.colour} />}
          <Reading
            label={t(instruments.waterTemp)}
            tooltip={t(instruments.waterTempTooltip)}
            value={temperature(props.waterTemperature)}
            unit="°C"
            age={ages['environment.water.temperature']}
          />
          <Reading
            label={t(instruments.airTemp)}
            tooltip={t(instruments.airTempTooltip)}
            value={temperature(props.outsideTemperature)}
            unit="°C"
            age={ages['environment.outside.temperature']}
          />
        </div>
      </div>
    </Instrument>
  );
}

export const EnvironmentInstrumentMemo = memo(EnvironmentInstrument);

const CHART = { width: 76, height: 28 };

/** The pressures since the bar was opened, with two hectopascals of room above and below. */
function PressureChart({ history, colour }: { history: readonly number[]; colour: string }) {
  const [low, high] = [Math.min(...history) - 2, Math.max(...history) + 2];
  const points = history.map((hpa, i) => {
    const x = (i / (history.length - 1)) * CHART.width;
    return `${x.toFixed(1)},${(((high - hpa) / (high - low)) * CHART.height).toFixed(1)}`;
  });
  return (
    <svg className={styles.pressures} {...CHART} style={{ color: colour }} aria-hidden="true">
      <polygon points={`0,${CHART.height} ${points.join(' ')} ${CHART.width},${CHART.height}`} />
      <polyline points={points.join(' ')} />
    </svg>
  );
}
