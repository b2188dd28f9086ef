import { TriangleAlert } from 'lucide-react';
import type { ReactNode } from 'react';
import { compass16 } from '../../../common/compass';
import { utcMs } from '../../../common/utcTime';
import { formatLetters, formatNumber } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { dayText } from '../../core/i18n/times';
import { seaState } from '../../core/i18n/weatherNames';
import { UNKNOWN } from '../../core/kit/Figures';
import kit from '../../core/kit/kit.module.css';
import { Card } from '../../core/kit/lists';
import { useAlertThresholds } from '../../weather/alertThresholds';
import type { WaveState } from '../../weather/passage/weatherGrid';
import { comfortRating, waveEnergy, wavePeriodClass, wavePower, waveSpeedKn } from '../../weather/seaState';
import styles from './sea.module.css';
import type { SeaDay } from './seaDays';
import { seaStateRisks } from './seaStateAnalysis';
import { seaTexts as texts } from './seaStateTexts';

interface SeaStateSummaryCardProps {
  day: SeaDay;
  /** Water temperature in degrees Celsius. */
  temperature: number | null;
}

/** Details of one day's sea: heights, periods, energy, current, temperature and risks. */
export function SeaStateSummaryCard({ day, temperature }: SeaStateSummaryCardProps) {
  const t = useText();
  const language = useContentLanguage();
  const limits = useAlertThresholds((s) => s.thresholds);
  const { sea, comfort, knownHours, hours, current } = day;
  const name = dayText(utcMs(`${day.date}T00:00`), language);
  if (!sea) {
    return (
      <Card name={name}>
        <b>{name}</b> <span className={kit.note}>{t(texts.unknownDay)}</span>
      </Card>
    );
  }
  const { height, period, swellHeight, swellPeriod } = sea.value;
  const { state, label } = seaState(height);
  return (
    <Card name={name}>
      <div className={styles.day}>
        <div className={styles.cardHead}>
          <b>{name}</b>
          <span>
            {t(texts.comfort)} <b>{comfort ?? UNKNOWN}</b>/100
            {comfort !== null && ` · ${t(comfortRating(comfort).label)}`}
          </span>
        </div>
        <div>
          <b className={styles.height}>{formatNumber(height, 1)} m</b> SS{state} {t(label)} ·{' '}
          {period === undefined ? UNKNOWN : `${Math.round(period)} s (${t(wavePeriodClass(period))})`}{' '}
          <span className={kit.note}>{t(texts.roughestHour)}</span>
        </div>
        {knownHours < hours && (
          <span className={kit.note}>{t(texts.partly, { known: knownHours, hours })}</span>
        )}
        <WaveComponentsBar sea={sea.value} />
        {seaStateRisks(day, limits, t).map((risk) => (
          <span key={risk} className={styles.risk}>
            <TriangleAlert size={12} aria-hidden /> {risk}
          </span>
        ))}
        <dl className={styles.facts}>
          {period !== undefined && (
            <Fact name={t(texts.energy)}>
              {formatNumber(waveEnergy(height))} kJ/m² · {formatNumber(wavePower(height, period))} kW/m
            </Fact>
          )}
          {!!swellHeight && !!swellPeriod && (
            <Fact name={t(texts.waveSpeed)}>{formatNumber(waveSpeedKn(swellPeriod))} kts</Fact>
          )}
          {current && (
            <Fact name={t(texts.current)}>
              {t(texts.currentTo, {
                speed: formatNumber(current.value.velocity, 1),
                to: formatLetters(compass16(current.value.direction), language),
              })}
            </Fact>
          )}
          {temperature !== null && (
            <Fact name={t(texts.waterTemperature)}>{formatNumber(temperature)} °C</Fact>
          )}
        </dl>
      </div>
    </Card>
  );
}

const Fact = ({ name, children }: { name: string; children: ReactNode }) => (
  <div>
    <dt>{name}</dt>
    <dd>{children}</dd>
  </div>
);

/**
 * Table of wind waves and swells, each with a bar for its height against the total. The bars don't add up to 100 %,
 * because the energies of waves add up and not their heights.
 */
export function WaveComponentsBar({ sea }: { sea: WaveState }) {
  const t = useText();
  const language = useContentLanguage();
  const parts = [
    {
      name: texts.windWaves,
      height: sea.windWaveHeight,
      period: sea.windWavePeriod,
      from: sea.windWaveDirection,
    },
    { name: texts.swell, height: sea.swellHeight, period: sea.swellPeriod, from: sea.swellDirection },
    { name: texts.swell2, height: sea.swell2Height, period: sea.swell2Period, from: sea.swell2Direction },
  ];
  const knownParts = parts.flatMap(({ height, ...part }) => (height ? [{ ...part, height }] : []));
  if (knownParts.length === 0 || sea.height <= 0) return null;
  return (
    <table className={styles.parts}>
      <tbody>
        {knownParts.map(({ name, height, period, from }) => (
          <tr key={name[0]}>
            <th scope="row">{t(name)}</th>
            <td>
              <span style={{ width: `${Math.min(100, (100 * height) / sea.height)}%` }} />
            </td>
            <td>{formatNumber(height, 1)} m</td>
            <td>{period === undefined ? UNKNOWN : `${Math.round(period)} s`}</td>
            <td>{from === undefined ? UNKNOWN : formatLetters(compass16(from), language)}</td>
          </tr>
        ))}
      </tbody>
    </table>
  );
}
