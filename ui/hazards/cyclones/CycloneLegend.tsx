/*
 * Draws one line for each cyclone category, from depression up to class 5, then a hint on cones
 * and the source. The circles take their colours from the record that also colours the marks on
 * the chart, so legend and chart agree.
 */
import { useText } from '../../core/i18n/texts';
import { Legend } from '../../core/map/legends/Legend';
import styles from '../../core/map/legends/legends.module.css';
import { KindSign } from '../../core/map/places/KindSign';
import { CATEGORY_FROM_KN, CYCLONE_CATEGORIES, type CycloneCategory } from '../../weather/cyclones/cyclone';
import { cyclones as texts } from '../../weather/cyclones/cycloneTexts';
import { CYCLONE_COLOURS } from './cycloneKinds';

/** Legend of the cyclones: the colours of the categories, and what a cone means. */
export function CycloneLegend() {
  const t = useText();
  const nameOf = (category: CycloneCategory) => {
    if (category === 'TD') return t(texts.depression);
    if (category === 'TS') return t(texts.storm);
    // Only the classes 1 to 5 get here. Class 3, for example, is named with 96 kn, the wind from
    // which it counts.
    return t(texts.hurricane, { n: category, windKn: CATEGORY_FROM_KN[category] });
  };
  return (
    <Legend title={texts.legendTitle}>
      {CYCLONE_CATEGORIES.map((category) => (
        <div key={category} className={styles.line}>
          <KindSign sign="circle" colour={CYCLONE_COLOURS[category]} isVisible />
          {nameOf(category)}
        </div>
      ))}
      <p className={styles.hint}>{t(texts.coneMeaning)}</p>
      <p className={styles.source}>{t(texts.source)}</p>
    </Legend>
  );
}
