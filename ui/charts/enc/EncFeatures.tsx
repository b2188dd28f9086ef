/*
 * Renders chart objects as sections with their class and attributes. useFolded decides which
 * objects become rows and supplies the button that stands below them. The attributes of each row
 * are chosen by shownAttributes and turned into text for the content language by
 * formatEncAttributeValue.
 */
import { Fragment } from 'react';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { useFolded } from '../../core/kit/useFolded';
import type { EncFeature } from './decodeEncTile';
import styles from './enc.module.css';
import { ENC_ATTRIBUTE_LABELS, encClassName, formatEncAttributeValue, shownAttributes } from './encNames';

const MAX_OBJECTS = 2;

/** Lists chart objects with their class and attributes. */
export function EncFeatures({ features }: { features: readonly EncFeature[] }) {
  const t = useText();
  const language = useContentLanguage();
  const { rows, button } = useFolded(features, undefined, MAX_OBJECTS);
  // The index is the key because several objects can have the same class, so objectClass wouldn't
  // be unique.
  const objects = rows.map(({ objectClass, properties }, i) => (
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
  return (
    <>
      {objects}
      {button}
    </>
  );
}
