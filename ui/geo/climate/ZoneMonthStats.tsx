/*
 * Shows one month of a zone's climate as figures, then its wind rose and, if there is one, a
 * description of the wind regime. The share of gales is turned into a risk level and then a
 * signal, which sets both the colour and the icon of the gales figure. The data come in through
 * the props, and the caller must pick `cycloneBasin` for the same month as `data`, since nothing
 * here compares them.
 */
import { Info } from 'lucide-react';
import { compass16 } from '../../../common/compass';
import { formatLetters, formatNumber } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { MONTHS } from '../../core/i18n/months';
import { useText } from '../../core/i18n/texts';
import { weatherNames } from '../../core/i18n/weatherNames';
import { Figures } from '../../core/kit/Figures';
import { Section } from '../../core/kit/Panel';
import { Chip, Notice, signalIcon } from '../../core/kit/signals';
import type { RiskLevel } from './routeClimateRisk';
import { cycloneSeason } from './stormSeasons';
import { stats } from './texts';
import { WindRoseChart } from './WindRoseChart';
import { describeWindRegime, galeRiskLevel } from './windRegime';
import type { ZoneMonth } from './zoneMonth';
import styles from './zonePanels.module.css';

/**
 * `satisfies` demands an entry for each risk level, while `as const` keeps the exact strings,
 * which serve as keys of `signalIcon` and as names of CSS variables: medium becomes `warn`, and so
 * `var(--warn)`.
 */
const GALE_SIGNAL = { low: 'good', medium: 'warn', high: 'danger' } as const satisfies Record<
  RiskLevel,
  string
>;

interface ZoneMonthStatsProps {
  data: ZoneMonth;
  /**
   * Numbered 1 to 12 like `data.month`, with which they are compared for the chip.
   */
  bestMonths: readonly number[];
  /** The cyclone basin if the month is in its season, else null. Cyclones are too rare to show in the monthly means. */
  cycloneBasin: string | null;
}

/** A zone's statistics for one month: wind, waves, calms, gales, current and wind rose. */
export function ZoneMonthStats({ data, bestMonths, cycloneBasin }: ZoneMonthStatsProps) {
  const t = useText();
  // A falsy regime leaves out the notice below the chart. The language hook is called within the
  // arguments, so this line must stay unconditional.
  const regime = describeWindRegime(data, useContentLanguage());
  const galeSignal = GALE_SIGNAL[galeRiskLevel(data.galesPercent)];
  // Needs a capital letter, because JSX takes a lowercase tag for an HTML element. It is looked up
  // for `good` too, but not rendered then.
  const GaleIcon = signalIcon[galeSignal];
  // Month 1 is at index 0. A number outside 1 to 12 gives undefined, and the section then has no
  // title.
  const month = MONTHS[data.month - 1];
  return (
    <>
      <Section
        title={month && t(month)}
        note={bestMonths.includes(data.month) && <Chip signal="good">{t(stats.bestSeason)}</Chip>}
      >
        <div className={styles.figures}>
          {cycloneBasin && <Notice signal="danger">{t(cycloneSeason(cycloneBasin))}</Notice>}
          <Figures
            figures={[
              {
                label: t(weatherNames.wind),
                value: `${formatLetters(compass16(data.windDirection))} ${formatNumber(data.windSpeed, 1)}`,
                unit: 'kts',
              },
              { label: t(stats.waves), value: formatNumber(data.waveHeight, 1), unit: `m ${t(stats.avg)}` },
            ]}
          />
          <Figures
            figures={[
              { label: t(stats.calms), value: formatNumber(data.calmsPercent, 1), unit: '%' },
              {
                label: t(stats.gales),
                value: formatNumber(data.galesPercent, 1),
                unit: '% Bft 7+',
                scale: `var(--${galeSignal})`,
                icon:
                  galeSignal === 'good' ? null : (
                    <GaleIcon
                      size={16}
                      color={`var(--${galeSignal})`}
                      style={{ marginRight: 4 }}
                      aria-hidden
                    />
                  ),
              },
            ]}
          />
          <Figures
            figures={[
              {
                label: t(stats.oceanCurrent),
                value: `${formatLetters(compass16(data.currentDirection))} — ${formatNumber(data.currentSpeed, 1)}`,
                unit: 'kts',
              },
            ]}
          />
        </div>
      </Section>
      <Section title={t(stats.windRose)}>
        <WindRoseChart windRose={data.windRose} />
        {regime && (
          <Notice signal="info" icon={Info}>
            {regime}
          </Notice>
        )}
      </Section>
    </>
  );
}
