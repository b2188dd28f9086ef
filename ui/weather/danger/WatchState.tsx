/*
 * Shows that the route watch is running, with the time and starting point of its last look, and
 * warns when `isHeard` is false.
 */
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { Section } from '../../core/kit/Panel';
import { Notice, StateMark } from '../../core/kit/signals';
import { dayAndClockText } from '../times';
import styles from './danger.module.css';
import { watch } from './texts';
import { useRouteWatch } from './useRouteWatch';

/** That the watch over the route runs, when it last looked, and at what. */
export function WatchState() {
  const t = useText();
  const language = useContentLanguage();
  const { found, isHeard } = useRouteWatch();
  // Before anything is found, the time is left out and the text for a look from departure is used.
  return (
    <Section title={t(watch.title)} note={<StateMark condition="connected">{t(watch.running)}</StateMark>}>
      <p className={styles.soft}>
        {found && t(watch.lastLook, { time: dayAndClockText(found.checkedAt, language) })}{' '}
        {t(found?.isUnderWay ? watch.fromBoat : watch.fromDeparture)}
      </p>
      {!isHeard && <Notice signal="warn">{t(watch.silent)}</Notice>}
    </Section>
  );
}
