/*
 * Offers two chips for the kind of area, and below them the button that sets it. The choice and
 * the area are both kept in `useForecastView`, so this component has no state of its own. A chip
 * only calls `setAreaSource`; the area comes from the route button, or from drawing on the chart.
 * Once there is an area, its text and a clear button appear and the second row goes away.
 */
import { Button } from '@mantine/core';
import { Route, SquareDashedMousePointer, X } from 'lucide-react';
import { useText } from '../core/i18n/texts';
import { IconButton } from '../core/kit/IconButton';
import { ChoiceChip } from '../core/kit/signals';
import { boxText } from './boxText';
import { ChoiceRow } from './ChoiceRow';
import { useForecastView } from './chart/useForecastView';
import { weather } from './texts';
import { useRouteArea } from './useRouteArea';
import styles from './weather.module.css';

/**
 * The area that the forecast is fetched for: around the route, or drawn on the chart. A file for the route needs no
 * loading of its own beforehand.
 */
export function AreaChoice({ forFile }: { forFile?: boolean }) {
  const t = useText();
  const view = useForecastView();
  // Without a usable route this is empty: the route button is then disabled, with a hint beside
  // it.
  const around = useRouteArea();
  // The second row is left out for a file along the route, even without an area. The tests compare
  // with 'route' alone, so for the source 'chart' neither chip is chosen and the row offers
  // drawing.
  return (
    <>
      <ChoiceRow label={t(weather.area)}>
        <ChoiceChip chosen={view.areaSource === 'route'} onChoose={() => view.setAreaSource('route')}>
          {t(weather.gribSourceRoute)}
        </ChoiceChip>
        <ChoiceChip chosen={view.areaSource === 'zone'} onChoose={() => view.setAreaSource('zone')}>
          {t(weather.gribSourceZone)}
        </ChoiceChip>
        {view.area && (
          <>
            <span className={styles.soft}>{boxText(view.area)}</span>
            <IconButton
              icon={X}
              label={t(weather.forecastClear)}
              size={32}
              onClick={() => view.setArea(null)}
            />
          </>
        )}
      </ChoiceRow>
      {!view.area && !(forFile && view.areaSource === 'route') && (
        <ChoiceRow>
          {view.areaSource === 'route' ? (
            <>
              <Button
                variant="filled"
                leftSection={<Route size={16} />}
                disabled={!around}
                onClick={() => view.setArea(around)}
              >
                {t(weather.forecastLoadRoute)}
              </Button>
              {!around && <span className={styles.soft}>{t(weather.noRoute)}</span>}
            </>
          ) : (
            <>
              <Button
                variant="filled"
                leftSection={<SquareDashedMousePointer size={16} />}
                onClick={() => view.drawArea(forFile ? 'file' : 'forecast')}
              >
                {t(weather.gribDrawZone)}
              </Button>
              <span className={styles.soft}>{t(weather.forecastDrawHint)}</span>
            </>
          )}
        </ChoiceRow>
      )}
    </>
  );
}
