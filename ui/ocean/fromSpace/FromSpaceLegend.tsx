/*
 * Draws the legends of the two satellite layers: one shared colour bar with a word at either end,
 * then a hint and the source of the data. The exported legends differ only in their title and end
 * words.
 */
import { type Text, useText } from '../../core/i18n/texts';
import { Legend } from '../../core/map/legends/Legend';
import styles from '../../core/map/legends/legends.module.css';
import { fromSpaceLayers } from '../texts';
import { fromSpace as texts } from './fromSpaceTexts';

/** The colour map of the satellite images, from low to high values. */
const VIRIDIS = 'linear-gradient(to right, #440154, #3b528b, #21918c, #5ec962, #fde725)';

/**
 * `ends` runs from low to high to match the left-to-right gradient. The displayed text is also the
 * React key, so the two words must differ in each language.
 */
function PictureLegend({ title, ends }: { title: Text; ends: readonly [Text, Text] }) {
  const t = useText();
  return (
    <Legend title={title}>
      <div className={styles.scale} style={{ background: VIRIDIS }} />
      <div className={styles.scaleNames}>
        {ends.map((end) => (
          <span key={t(end)}>{t(end)}</span>
        ))}
      </div>
      <p className={styles.source}>
        {t(fromSpaceLayers.hint)}. {t(texts.source)}
      </p>
    </Legend>
  );
}

export const SeaSurfaceHeightLegend = () => (
  <PictureLegend title={fromSpaceLayers.ssh} ends={[texts.lower, texts.higher]} />
);
export const ChlorophyllLegend = () => (
  <PictureLegend title={fromSpaceLayers.chlorophyll} ends={[texts.little, texts.much]} />
);
