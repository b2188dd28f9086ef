/*
 * Explains the marks of the pressure chart: a colour scale from high to low pressure, the letters
 * of the centres, the symbols of the fronts, and a last line with the source and spacing. Letters
 * and front symbols take their colours from the chart's own tables, at index 0, the variant for a
 * dark chart, because the legend is dark too.
 */
import { type Text, useText } from '../../core/i18n/texts';
import { Section } from '../../core/kit/Panel';
import { Legend } from '../../core/map/legends/Legend';
import styles from '../../core/map/legends/legends.module.css';
import { useShown } from '../../core/session/useShown';
import { sources } from '../texts';
import type { FrontType } from './fronts';
import { CENTRE_COLOURS, FRONTS } from './PressureChart';
import { isobarLegend as texts } from './pressureTexts';

/**
 * Written out here and not computed from `pressureColor`, so a change of the chart's colours has
 * to be repeated by hand.
 */
const SCALE = 'linear-gradient(to right, #60a5fa, #a78bfa, #f59e0b, #f87171)';

/**
 * The legend lists the fronts in this order. Unlike the record `FRONTS`, this array still compiles
 * if a new front type has no entry.
 */
const FRONT_NAMES: readonly [FrontType, Text][] = [
  ['cold', texts.coldFront],
  ['warm', texts.warmFront],
  ['occluded', texts.occludedFront],
];

/** Legend of isobars, highs, lows and fronts. */
export function IsobarLegend() {
  const t = useText();
  const hasFile = useShown((s) => s.steps !== null); // time steps of the GRIB file in use
  return (
    <Legend dark title={texts.title}>
      <Section title={t(texts.pressure)}>
        <div className={styles.scale} style={{ background: SCALE }} />
        <div className={styles.scaleNames}>
          <span>H 1025+</span>
          <span>1013</span>
          <span>1000</span>
          <span>L &lt;1000</span>
        </div>
      </Section>
      <Section title={t(texts.centers)}>
        <div className={styles.marks}>
          <span>
            <b style={{ color: CENTRE_COLOURS.H[0] }}>H</b> {t(texts.high)}
          </span>
          <span>
            <b style={{ color: CENTRE_COLOURS.L[0] }}>L</b> {t(texts.low)}
          </span>
        </div>
      </Section>
      <Section title={t(texts.fronts)}>
        {FRONT_NAMES.map(([type, name]) => (
          <div key={type} className={styles.line}>
            <b style={{ color: FRONTS[type].colours[0] }}>{FRONTS[type].glyph}</b> {t(name)}
          </div>
        ))}
      </Section>
      <p className={styles.source}>
        {t(hasFile ? sources.file : sources.forecast)} · {t(texts.spacing)}
      </p>
    </Legend>
  );
}
