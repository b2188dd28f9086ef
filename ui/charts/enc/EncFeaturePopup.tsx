/*
 * Shows a map popup for the chart objects at one position. Each object becomes a section with its
 * class and a list of its attributes, and the title joins the class names of them all. Classes and
 * attributes without a known label appear under their raw codes, so none is dropped for lack of a
 * translation.
 */
import { Fragment } from 'react';
import type { LatLng } from '../../../common/sphere';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { ChartPopup } from '../../core/map/ChartPopup';
import type { EncFeature } from './decodeEncTile';
import styles from './enc.module.css';
import { ENC_ATTRIBUTE_LABELS, ENC_CLASS_NAMES, formatEncAttributeValue, shownAttributes } from './encNames';

interface EncFeaturePopupProps {
  at: LatLng;
  /** Several stand at one place where a buoy has a light, or a light its sectors. */
  features: readonly Pick<EncFeature, 'objectClass' | 'properties'>[];
  onClose: () => void;
}

/** What the chart's own words and codes say of a thing on it. */
export function EncFeaturePopup({ at, features, onClose }: EncFeaturePopupProps) {
  const t = useText();
  const language = useContentLanguage();
  // Serves both the title and the headings, so the two agree on how a class is called.
  const nameOf = (objectClass: string) => {
    const name = ENC_CLASS_NAMES[objectClass];
    return name ? t(name) : objectClass;
  };
  return (
    <ChartPopup
      at={at}
      title={features.map(({ objectClass }) => nameOf(objectClass)).join(', ')}
      onClose={onClose}
    >
      {features.map(({ objectClass, properties }, i) => (
        <section key={i} className={styles.object}>
          <h4>
            {nameOf(objectClass)} <small>{objectClass}</small>
          </h4>
          <dl>
            {shownAttributes(properties).map(([attribute, value]) => {
              // An attribute without an entry gives undefined here instead of an error, and its
              // code is then shown as the term.
              const label = ENC_ATTRIBUTE_LABELS[attribute]?.label;
              return (
                <Fragment key={attribute}>
                  <dt>{label ? t(label) : attribute}</dt>
                  <dd>{formatEncAttributeValue(attribute, value, language)}</dd>
                </Fragment>
              );
            })}
          </dl>
        </section>
      ))}
    </ChartPopup>
  );
}
