/*
 * Shows how far the forecast wind is from the logged one, as mean error and root mean square for
 * speed and direction. `compareLogWithGrib` supplies the numbers, and each is coloured by its size
 * against two limits.
 */
import { useMemo } from 'react';
import { formatNumber } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { Figures } from '../../core/kit/Figures';
import { Fold } from '../../core/kit/Fold';
import kit from '../../core/kit/kit.module.css';
import type { GribFile } from '../../weather/grib/decode/gribFile';
import { windValidation as texts } from '../logbookTexts';
import { compareLogWithGrib } from './compareLogWithGrib';
import type { LogEntry } from './logbook';
import styles from './logbook.module.css';

/** Returns the colour for an error: green below `warnFrom`, amber from there on, red from `dangerFrom` on. */
function signalColour(error: number, warnFrom: number, dangerFrom: number): string {
  // The sign doesn't count: with limits of 2 and 4, errors of 3 and −3 are both amber, and 4 is
  // already red.
  const size = Math.abs(error);
  if (size >= dangerFrom) return 'var(--danger)';
  return size >= warnFrom ? 'var(--warn)' : 'var(--good)';
}

/**
 * The sign is put in front by hand, so the number itself is formatted without one; zero gets a
 * plus.
 */
const signed = (value: number, decimals: number) =>
  `${value >= 0 ? '+' : '−'}${formatNumber(Math.abs(value), decimals)}`;

/**
 * Compares the wind of the loaded forecast file with the logged one. Renders nothing if log and forecast have no time
 * and place in common.
 */
export function WindValidationCard({ entries, file }: { entries: readonly LogEntry[]; file: GribFile }) {
  const t = useText();
  // The comparison goes through the whole log, so it is repeated only when the entries or the file
  // are replaced.
  const comparison = useMemo(() => compareLogWithGrib(entries, file), [entries, file]);
  // Must stay below the hooks, which React needs in the same order at each render.
  if (!comparison) return null;
  const { count, speedBias, speedRmse, dirBias, dirRmse } = comparison;
  // `text` is what is shown, while `value` is the raw error that sets the colour.
  const directionFigure = (label: string, text: string, value: number, bounds: [number, number]) => ({
    label,
    value: text,
    unit: '°',
    scale: signalColour(value, ...bounds),
  });
  // The limits 2 and 4 for the speed bias stand both in the head and in the figures, and should
  // change together. Direction figures are left out if no direction was logged.
  return (
    <Fold
      head={
        <span className={styles.cardHead}>
          {t(texts.title)}{' '}
          <b className="scaled" style={{ ['--scale' as string]: signalColour(speedBias, 2, 4) }}>
            {signed(speedBias, 1)} kts
          </b>
        </span>
      }
    >
      <p className={kit.note}>{t(texts.subtitle, { count })}</p>
      <Figures
        figures={[
          {
            label: t(texts.speedBias),
            value: signed(speedBias, 1),
            unit: 'kts',
            scale: signalColour(speedBias, 2, 4),
          },
          {
            label: t(texts.speedRmse),
            value: formatNumber(speedRmse, 1),
            unit: 'kts',
            scale: signalColour(speedRmse, 3, 6),
          },
          ...(dirBias === null
            ? []
            : [directionFigure(t(texts.dirBias), signed(dirBias, 0), dirBias, [10, 25])]),
          ...(dirRmse === null
            ? []
            : [directionFigure(t(texts.dirRmse), formatNumber(dirRmse, 0), dirRmse, [15, 35])]),
        ]}
      />
      <p className={kit.note}>
        {t(speedBias >= 0 ? texts.interpHigh : texts.interpLow, { v: formatNumber(Math.abs(speedBias), 1) })}
      </p>
    </Fold>
  );
}
