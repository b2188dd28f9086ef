import { ActionIcon, Button } from '@mantine/core';
import { Route, SquareDashedMousePointer, X } from 'lucide-react';
import { useEffect } from 'react';
import { useText } from '../core/i18n/texts';
import { ChoiceChip } from '../core/kit/signals';
import { Tooltip } from '../core/kit/Tooltip';
import { activeRoute, useUserRoutes } from '../planning/useUserRoutes';
import { boxText } from './boxText';
import { ChoiceRow } from './ChoiceRow';
import { useForecastView } from './chart/useForecastView';
import { waypointBoundsWithMargin } from './grib/openMeteoGrid';
import { weather } from './texts';
import styles from './weather.module.css';

/**
 * The area that the forecast is fetched for: around the route, or drawn on the chart. A file for the route needs no
 * loading of its own beforehand.
 */
export function AreaChoice({ forFile }: { forFile?: boolean }) {
  const t = useText();
  const view = useForecastView();
  const waypoints = useUserRoutes((s) => activeRoute(s)?.waypoints);
  const { wantForecast } = view;
  useEffect(() => {
    if (!forFile) wantForecast();
  }, [forFile, wantForecast]);
  const hasRoute = (waypoints?.length ?? 0) >= 2;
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
            <Tooltip content={t(weather.forecastClear)}>
              <ActionIcon aria-label={t(weather.forecastClear)} onClick={() => view.setArea(null)}>
                <X size={16} />
              </ActionIcon>
            </Tooltip>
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
                disabled={!hasRoute}
                onClick={() => view.setArea(waypointBoundsWithMargin(waypoints ?? []))}
              >
                {t(weather.forecastLoadRoute)}
              </Button>
              {!hasRoute && <span className={styles.soft}>{t(weather.noRoute)}</span>}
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
