import { type Text, useText } from '../../core/i18n/texts';
import { useForecastView } from '../chart/useForecastView';
import { weather } from '../texts';
import styles from '../weather.module.css';

/** What is missing before anything can be fetched: a drawn zone, or a route. */
export function NoArea({ withoutRoute }: { withoutRoute: Text }) {
  const t = useText();
  const byZone = useForecastView((s) => s.areaSource === 'zone');
  return <span className={styles.soft}>{t(byZone ? weather.forecastDrawHint : withoutRoute)}</span>;
}
