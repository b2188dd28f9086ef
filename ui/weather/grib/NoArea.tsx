import { type Text, useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { useForecastView } from '../chart/useForecastView';
import { weather } from '../texts';

/** Asks the sailor to choose an area first. `noRoute` is shown instead if the area should follow the route. */
export function NoArea({ noRoute }: { noRoute: Text }) {
  const t = useText();
  const fromRoute = useForecastView((s) => s.areaSource === 'route');
  return <span className={kit.soft}>{t(fromRoute ? noRoute : weather.forecastDrawHint)}</span>;
}
