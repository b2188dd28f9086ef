import { useState } from 'react';
import { useContentLanguage } from '../../core/i18n/language';
import { type Text, useText } from '../../core/i18n/texts';
import { dayAndClockText } from '../../core/i18n/times';
import { Legend } from '../../core/map/legends/Legend';
import styles from '../../core/map/legends/legends.module.css';
import { pictures as texts } from '../oceanTexts';
import { layers } from '../texts';
import { CMEMS_STEP_HOURS, cmemsScale, SHOM_STEP_HOURS, shomScale, useModelStep } from './currentPictures';

/** The scale that the service paints for its own pictures. */
function PictureLegend({ title, scale, stepHours }: { title: Text; scale: string; stepHours: number }) {
  const t = useText();
  const language = useContentLanguage();
  const time = dayAndClockText(useModelStep(stepHours), language);
  const [hasScale, setHasScale] = useState(true);
  return (
    <Legend title={title}>
      {hasScale ? (
        <img
          className={styles.picture}
          src={scale}
          alt={t(texts.scale, { layer: t(title) })}
          onError={() => setHasScale(false)}
        />
      ) : (
        <p className={styles.source}>{t(texts.noScale)}</p>
      )}
      <p className={styles.source}>{t(texts.pictureOf, { time })}</p>
    </Legend>
  );
}

export const ShomCurrentsLegend = () => (
  <PictureLegend title={layers.shomCurrents} scale={shomScale()} stepHours={SHOM_STEP_HOURS} />
);
export const CmemsCurrentsLegend = () => (
  <PictureLegend title={layers.cmemsCurrents} scale={cmemsScale()} stepHours={CMEMS_STEP_HOURS} />
);
