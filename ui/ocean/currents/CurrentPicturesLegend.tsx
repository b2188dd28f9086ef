import { useState } from 'react';
import { useContentLanguage } from '../../core/i18n/language';
import { type Text, useText } from '../../core/i18n/texts';
import { dayAndClockText } from '../../core/i18n/times';
import { Legend } from '../../core/map/legends/Legend';
import styles from '../../core/map/legends/legends.module.css';
import { pictures as texts } from '../oceanTexts';
import { layers } from '../texts';
import {
  CMEMS_STEP_HOURS,
  cmemsScaleUrl,
  SHOM_STEP_HOURS,
  shomScaleUrl,
  useModelStep,
} from './currentPictures';

interface PictureLegendProps {
  title: Text;
  scaleUrl: string;
  /** Time step of the model, in hours. */
  stepHours: number;
}

/** Legend of a layer whose images a service draws: the service's colour scale, and the time of the images. */
function PictureLegend({ title, scaleUrl, stepHours }: PictureLegendProps) {
  const t = useText();
  const language = useContentLanguage();
  const time = dayAndClockText(useModelStep(stepHours), language);
  const [hasScale, setHasScale] = useState(true);
  return (
    <Legend title={title}>
      {hasScale ? (
        <img
          className={styles.picture}
          src={scaleUrl}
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

/** Legend of the currents by SHOM, the French hydrographic office. */
export const ShomCurrentsLegend = () => (
  <PictureLegend title={layers.shomCurrents} scaleUrl={shomScaleUrl()} stepHours={SHOM_STEP_HOURS} />
);
/** Legend of the currents by CMEMS, the marine service of Copernicus. */
export const CmemsCurrentsLegend = () => (
  <PictureLegend title={layers.cmemsCurrents} scaleUrl={cmemsScaleUrl()} stepHours={CMEMS_STEP_HOURS} />
);
