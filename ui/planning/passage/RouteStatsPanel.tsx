import type { ComponentType } from 'react';
import { create } from 'zustand';
import { useText } from '../../core/i18n/texts';
import { Tabs } from '../../core/kit/Tabs';
import { NoRoute } from '../routes/NoRoute';
import { statsTabs } from '../routes/texts';
import type { CalculatedRoute } from '../routes/userRoute';
import { activeCalculatedRoute, useUserRoutes } from '../routes/useUserRoutes';
import { PassageSummary } from './PassageSummary';
import { RouteSafety } from './RouteSafety';
import { WeatherWindow } from './WeatherWindow';

const SECTIONS = { summary: PassageSummary, weather: WeatherWindow, safety: RouteSafety } satisfies Record<
  string,
  ComponentType<{ route: CalculatedRoute }>
>;
type SectionId = keyof typeof SECTIONS;

/** The section last looked at, also while another tab is open. */
const useSection = create<{ section: SectionId }>()(() => ({ section: 'summary' }));

/** Distance, time, fuel, the season's risks and the land on the way of the active route. */
export function RouteStatsPanel() {
  const t = useText();
  const route = useUserRoutes(activeCalculatedRoute);
  const { section } = useSection();
  if (!route || route.waypoints.length < 2) return <NoRoute />;
  const Section = SECTIONS[section];
  return (
    <>
      <Tabs
        level="boxes"
        label={t(statsTabs.title)}
        tabs={Object.keys(SECTIONS).map((id) => ({
          id: id as SectionId,
          label: t(statsTabs[id as SectionId]),
        }))}
        selected={section}
        onSelect={(chosen) => useSection.setState({ section: chosen })}
      />
      <div style={{ height: 12 }} />
      <Section route={route} />
    </>
  );
}
