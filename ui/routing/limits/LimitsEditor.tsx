import { ActionIcon, Button } from '@mantine/core';
import { Ban, Minus, OctagonAlert, Plus, TriangleAlert } from 'lucide-react';
import { useState } from 'react';
import { formatNumber } from '../../core/i18n/format';
import { type Text, useText } from '../../core/i18n/texts';
import { weatherNames } from '../../core/i18n/weatherNames';
import { Section } from '../../core/kit/Panel';
import { Chip, Notice } from '../../core/kit/signals';
import { Tooltip } from '../../core/kit/Tooltip';
import { useAlertThresholds, WEATHER_THRESHOLDS } from '../../weather/alertThresholds';
import { ALERT_DANGER_PRESSURE_HPA } from '../../weather/reachedLimits';
import { defaultIsochroneConfig } from '../isochroneConfig';
import { useIsochroneRouting } from '../useIsochroneRouting';
import { highestFor, isInOrder, LIMIT_RANGES, type LimitName, type WeatherLimits, withLimit } from './limits';
import styles from './limits.module.css';
import { limits as texts } from './texts';

const { maxWindKts, maxWaveM } = defaultIsochroneConfig().safetyLimits;
const DEFAULTS: WeatherLimits = { ...WEATHER_THRESHOLDS, maxWindKts, maxWaveM };
const NAMES = Object.keys(DEFAULTS) as LimitName[];

/** The limits from both stores, the weather's and the router's. */
function useLimits(): WeatherLimits {
  const thresholds = useAlertThresholds((s) => s.thresholds);
  const { maxWindKts, maxWaveM } = useIsochroneRouting((s) => s.config.safetyLimits);
  return { ...thresholds, maxWindKts, maxWaveM };
}

function saveLimits(before: WeatherLimits, after: WeatherLimits) {
  const { setThreshold } = useAlertThresholds.getState();
  const { maxWindKts, maxWaveM, ...thresholds } = after;
  for (const name of Object.keys(thresholds) as (keyof typeof thresholds)[])
    if (after[name] !== before[name]) setThreshold(name, after[name]);
  if (maxWindKts !== before.maxWindKts || maxWaveM !== before.maxWaveM)
    useIsochroneRouting.getState().updateSafetyLimits({ maxWindKts, maxWaveM });
}

/** The sailor's limits in one line, with a button that opens the editor. */
export function LimitsLine() {
  const t = useText();
  const limits = useLimits();
  const [isOpen, setOpen] = useState(false);
  const level = (windKn: number, waveM: number) => `${windKn} kts · ${formatNumber(waveM, 1)} m`;
  return (
    <Section title={t(texts.title)}>
      <div className={styles.line}>
        <Chip signal="warn">
          {t(texts.warn)} {level(limits.windSpeedWarn, limits.waveHeightWarn)}
        </Chip>
        <Chip signal="danger">
          {t(texts.danger)} {level(limits.windSpeedDanger, limits.waveHeightDanger)}
        </Chip>
        <Chip>
          <Ban size={12} aria-hidden /> {t(texts.never)} {level(limits.maxWindKts, limits.maxWaveM)}
        </Chip>
        <Button size="xs" aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
          {t(isOpen ? texts.done : texts.change)}
        </Button>
      </div>
      {isOpen && <LimitsEditor />}
    </Section>
  );
}

/** A table of the limits: for warnings, for danger, and for routing. */
export function LimitsEditor() {
  const t = useText();
  const limits = useLimits();
  const gustKts = useIsochroneRouting((s) => s.config.safetyLimits.maxGustKts);
  const cell = (name: LimitName, quantity: Text, level: Text) => (
    <Stepper name={name} limits={limits} label={`${t(quantity)}, ${t(level).toLowerCase()}`} />
  );
  const fixed = (value: number) => <span className={styles.fixed}>{value}</span>;
  const isChanged = NAMES.some((name) => limits[name] !== DEFAULTS[name]);
  return (
    <div className={styles.editor}>
      <div className={styles.grid}>
        <span />
        <span className={styles.head}>
          <TriangleAlert size={12} color="var(--warn)" aria-hidden /> {t(texts.warn)}
        </span>
        <span className={styles.head}>
          <OctagonAlert size={12} color="var(--danger)" aria-hidden /> {t(texts.danger)}
        </span>
        <span className={styles.head}>
          <Ban size={12} aria-hidden /> {t(texts.never)}
        </span>
        <RowLabel text={weatherNames.wind} unit="kts" />
        {cell('windSpeedWarn', weatherNames.wind, texts.warn)}
        {cell('windSpeedDanger', weatherNames.wind, texts.danger)}
        {cell('maxWindKts', weatherNames.wind, texts.never)}
        <RowLabel text={weatherNames.gusts} unit="kts" />
        {cell('windGustWarn', weatherNames.gusts, texts.warn)}
        {fixed(limits.windSpeedDanger)}
        {fixed(gustKts)}
        <RowLabel text={texts.sea} unit="m" />
        {cell('waveHeightWarn', texts.sea, texts.warn)}
        {cell('waveHeightDanger', texts.sea, texts.danger)}
        {cell('maxWaveM', texts.sea, texts.never)}
        <RowLabel text={weatherNames.pressure} unit="hPa" />
        {cell('pressureLow', weatherNames.pressure, texts.warn)}
        {fixed(Math.min(limits.pressureLow, ALERT_DANGER_PRESSURE_HPA))}
      </div>
      <p className={styles.hint}>{t(texts.hint)}</p>
      <p className={styles.hint}>{t(texts.pressureHint)}</p>
      {!isInOrder(limits) && <Notice signal="warn">{t(texts.outOfOrder)}</Notice>}
      {isChanged && (
        <Button size="xs" mt={8} onClick={() => saveLimits(limits, DEFAULTS)}>
          {t(texts.resetDefaults)}
        </Button>
      )}
    </div>
  );
}

function RowLabel({ text, unit }: { text: Text; unit: string }) {
  const t = useText();
  return (
    <span>
      {t(text)} <small>{unit}</small>
    </span>
  );
}

function Stepper({ name, limits, label }: { name: LimitName; limits: WeatherLimits; label: string }) {
  const t = useText();
  const { min, step } = LIMIT_RANGES[name];
  const value = limits[name];
  const isModified = value !== DEFAULTS[name];
  const changeBy = (change: number) => saveLimits(limits, withLimit(limits, name, value + change));
  return (
    <div className={styles.stepper}>
      <ActionIcon
        size={36}
        w={30}
        miw={30}
        variant="default"
        aria-label={t(texts.less, { limit: label })}
        disabled={value <= min}
        onClick={() => changeBy(-step)}
      >
        <Minus size={14} />
      </ActionIcon>
      <Tooltip content={isModified ? t(texts.modified) : null}>
        <output aria-label={label} className={isModified ? styles.modified : undefined}>
          <b>{step < 1 ? formatNumber(value, 1) : value}</b>
        </output>
      </Tooltip>
      <ActionIcon
        size={36}
        w={30}
        miw={30}
        variant="default"
        aria-label={t(texts.more, { limit: label })}
        disabled={value >= highestFor(name, limits)}
        onClick={() => changeBy(step)}
      >
        <Plus size={14} />
      </ActionIcon>
    </div>
  );
}
