import { Select } from '@mantine/core';
import { ChevronLeft, ChevronRight } from 'lucide-react';
import { DAY_MS } from '../../../common/utcTime';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { DateField } from '../../core/kit/DateField';
import { IconButton } from '../../core/kit/IconButton';
import kit from '../../core/kit/kit.module.css';
import { Notice } from '../../core/kit/signals';
import { Tabs } from '../../core/kit/Tabs';
import { useNow } from '../../core/kit/useNow';
import styles from '../hazards.module.css';
import { sargassumLayer } from '../texts';
import {
  monthBefore,
  monthText,
  recentMonths,
  SARGASSUM_FIRST_DAY,
  SARGASSUM_LEAD_MONTHS,
  shiftSargassumDay,
} from './sargassum';
import { sargassum as texts } from './sargassumTexts';
import { chooseForecast, chooseMode, shownForecast, useNewestDay, useSargassum } from './useSargassum';

/** Panel: chooses between satellite and forecast, and the day or month of the image. */
export function SargassumPanel() {
  const t = useText();
  const mode = useSargassum((s) => s.mode);
  return (
    <div className={styles.rows}>
      <Tabs
        level="boxes"
        label={t(sargassumLayer.layer)}
        selected={mode}
        onSelect={chooseMode}
        tabs={[
          { id: 'satellite', label: t(texts.satellite) },
          { id: 'forecast', label: t(texts.forecast) },
        ]}
      />
      {mode === 'satellite' ? <DayChoice /> : <ForecastChoice />}
    </div>
  );
}

function DayChoice() {
  const t = useText();
  const answer = useNewestDay();
  const chosenDay = useSargassum((s) => s.day);
  const newest = answer.phase === 'ready' ? answer.value : null;
  const day = chosenDay ?? newest;
  const choose = (next: string) =>
    useSargassum.setState({ day: next === newest ? null : shiftSargassumDay(next, 0, newest ?? next) });
  return (
    <>
      <span>{t(texts.ofDays)}</span>
      {answer.phase === 'failed' && <Notice signal="danger" title={t(answer.reason)} />}
      {day && (
        <div className={styles.row}>
          <IconButton
            icon={ChevronLeft}
            label={t(texts.earlier)}
            size={36}
            disabled={day <= SARGASSUM_FIRST_DAY}
            onClick={() => choose(shiftSargassumDay(day, -7, newest ?? day))}
          />
          <DateField label={t(texts.day)} value={day} onChange={choose} />
          <IconButton
            icon={ChevronRight}
            label={t(texts.later)}
            size={36}
            disabled={newest === null || day >= newest}
            onClick={() => choose(shiftSargassumDay(day, 7, newest ?? day))}
          />
        </div>
      )}
      <Notice signal="warn">{t(texts.gaps)}</Notice>
      <span className={kit.note}>{t(texts.satelliteSource)}</span>
    </>
  );
}

function ForecastChoice() {
  const t = useText();
  const language = useContentLanguage();
  const now = useNow(DAY_MS);
  const choice = useSargassum();
  const { month, state } = shownForecast(choice, now);
  return (
    <>
      <span>ForeSea CNRS</span>
      {choice.isLate && state === 'loaded' && (
        <Notice signal="warn">{t(texts.notYet, { month: monthText(monthBefore(now, 0), language) })}</Notice>
      )}
      {state === 'loading' && <span className={kit.note}>{t(texts.loading)}</span>}
      {state === 'missing' && (
        <Notice signal="danger" title={t(texts.none, { month: monthText(month, language) })} />
      )}
      <div className={styles.row}>
        <Select
          label={t(texts.issue)}
          value={month}
          data={recentMonths(now).map((value) => ({ value, label: monthText(value, language) }))}
          allowDeselect={false}
          onChange={(issue) => chooseForecast({ issue })}
        />
        <Select
          label={t(texts.lead)}
          value={String(choice.lead)}
          data={SARGASSUM_LEAD_MONTHS.map((count) => ({
            value: String(count),
            label: t(texts.months, { count }),
          }))}
          allowDeselect={false}
          onChange={(months) => chooseForecast({ lead: Number(months) })}
        />
      </div>
      <span className={kit.note}>{t(texts.forecastSource)}</span>
    </>
  );
}
