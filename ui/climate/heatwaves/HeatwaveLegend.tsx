/*
 * Explains the colours of the heatwave cells, and tells which day they describe. It takes snapshot
 * and palette from the same hooks as the overlay, so it needs no props.
 */
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { dayText } from '../../core/i18n/times';
import { Legend } from '../../core/map/legends/Legend';
import legends from '../../core/map/legends/legends.module.css';
import { KindSign } from '../../core/map/places/KindSign';
import { heatwaveLayer } from '../texts';
import { HEATWAVE_CATEGORIES } from './heatwaves';
import { CATEGORY_TEXTS, heatwaves as texts } from './heatwaveTexts';
import { useHeatwaveColours } from './useHeatwaveColours';
import { useHeatwaveSnapshot } from './useHeatwaveSnapshot';

/** Legend of the marine heatwaves: the day of the data, and the categories with their colours. */
export function HeatwaveLegend() {
  const t = useText();
  const language = useContentLanguage();
  // Undefined while loading and null without data. The day needs a snapshot, but only null brings
  // the text about missing data, so the source is already named during loading.
  const snapshot = useHeatwaveSnapshot();
  // These are the opaque colours; the cells on the chart carry them with an opacity of 0.35 to
  // 0.8, and look paler.
  const colours = useHeatwaveColours();
  return (
    <Legend title={heatwaveLayer.layer}>
      {snapshot && <b>{t(texts.observed, { day: dayText(Date.parse(snapshot.meta.date), language) })}</b>}
      {HEATWAVE_CATEGORIES.map((category) => (
        <div key={category} className={legends.line}>
          <KindSign sign="circle" colour={colours[category]} isVisible />
          {t(CATEGORY_TEXTS[category])}
        </div>
      ))}
      <p className={legends.source}>{t(snapshot === null ? texts.missing : texts.source)}</p>
    </Legend>
  );
}
