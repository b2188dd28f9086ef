/*
 * Shows the present kind of area on a button, and opens a menu to fetch for another. Each item
 * acts at once: the route and the visible chart give an area directly, while the zone has to be
 * drawn first. All three pass on `use`, which tells whether the area is for the forecast or for a
 * file. Only the menu's open state is kept here.
 */
import { Menu } from '@mantine/core';
import { ChevronDown, Map as MapIcon, Route, SquareDashedMousePointer } from 'lucide-react';
import { useState } from 'react';
import { type Text, useText } from '../core/i18n/texts';
import kit from '../core/kit/kit.module.css';
import { useEscape } from '../core/kit/useEscape';
import { loadVisibleArea } from './areaOnChart';
import { type AreaSource, type AreaUse, useForecastView } from './chart/useForecastView';
import { weather } from './texts';
import { useRouteArea } from './useRouteArea';
import styles from './weather.module.css';

/**
 * The Record type demands a label for each kind of area, so a new kind doesn't compile without
 * one.
 */
const SOURCES: Record<AreaSource, Text> = {
  route: weather.alongRoute,
  chart: weather.overChart,
  zone: weather.drawnZone,
};

/** Menu for the area that a forecast or a GRIB file is fetched for: along the route, the visible chart or a drawn zone. */
export function AreaMenu({ use }: { use: AreaUse }) {
  const t = useText();
  const { areaSource, setArea, drawArea } = useForecastView();
  const routeArea = useRouteArea();
  const [isOpen, setIsOpen] = useState(false);
  useEscape(isOpen, () => setIsOpen(false)); // closes the menu alone, not the panel around it
  // The menu's own handling of Escape is off, since `useEscape` above does it. `onChange` still
  // closes the menu in the other ways, such as a click outside.
  return (
    <Menu position="bottom-start" opened={isOpen} onChange={setIsOpen} closeOnEscape={false}>
      <Menu.Target>
        <button
          type="button"
          className={styles.opens}
          aria-label={`${t(SOURCES[areaSource])}, ${t(weather.area)}`}
        >
          {t(SOURCES[areaSource])}
          <ChevronDown size={14} aria-hidden />
        </button>
      </Menu.Target>
      <Menu.Dropdown>
        <Menu.Item
          leftSection={<Route size={16} />}
          disabled={!routeArea}
          onClick={() => routeArea && setArea(routeArea, 'route', use)}
        >
          {t(weather.alongRoute)}
          {!routeArea && <div className={kit.soft}>{t(weather.noRoute)}</div>}
        </Menu.Item>
        <Menu.Item leftSection={<MapIcon size={16} />} onClick={() => loadVisibleArea(use)}>
          {t(weather.overChart)}
        </Menu.Item>
        <Menu.Item leftSection={<SquareDashedMousePointer size={16} />} onClick={() => drawArea(use)}>
          {t(weather.gribDrawZone)}
        </Menu.Item>
      </Menu.Dropdown>
    </Menu>
  );
}
