import { Fragment } from 'react';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import type { EncFeature } from './decodeEncTile';
import styles from './enc.module.css';
import { ENC_ATTRIBUTE_LABELS, encClassName, formatEncAttributeValue, shownAttributes } from './encNames';

/** Lists chart objects with their class and attributes. */
export function EncFeatures({ features }: { features: readonly EncFeature[] }) {
  const t = useText();
  const language = useContentLanguage();
  return features.map(({ objectClass, properties }, i) => (
    <section key={i} className={styles.object}>
      <h4>
        {t(encClassName(objectClass))} <small>{objectClass}</small>
      </h4>
      <dl>
        {shownAttributes(properties).map(([attribute, value]) => {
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
  ));
}
