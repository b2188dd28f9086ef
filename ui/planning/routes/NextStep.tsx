/*
 * Picks a hint by the number of waypoints in the route on the chart. With two or more it names the
 * passage and offers to open the route's tab. With one it offers the button for the next harbour,
 * and with none the search for a first one. The route is read through a selector on the store, so
 * the hint moves on as waypoints are added.
 */
import { Button } from '@mantine/core';
import { MapPin, Route, Search } from 'lucide-react';
import { useText } from '../../core/i18n/texts';
import { isTouched } from '../../core/kit/isTouched';
import { Empty } from '../../core/kit/phases';
import { openSearch } from '../../core/session/searchDialog';
import { showTab } from '../../core/session/useSidebar';
import { ClosedLegsNotice } from '../passage/ClosedLegsNotice';
import { NextHarbourButton } from './NextHarbourButton';
import { nextStep as texts } from './nextStepTexts';
import type { Routes } from './routeEditor';
import { planner } from './texts';
import { routeName } from './userRoute';
import { activeRoute, useUserRoutes, visibleRoutes } from './useUserRoutes';

/** The active route or, without one, the last passage on the chart. */
const routeOnChart = (routes: Routes) =>
  activeRoute(routes) ?? visibleRoutes(routes).findLast(({ waypoints }) => waypoints.length > 1);

/** Tells a newcomer what comes next: the first harbour, the second one, or the route's own tab. */
export function NextStep() {
  const t = useText();
  const route = useUserRoutes(routeOnChart);
  // The route may come from the fallback in `routeOnChart` without being the active one; then the
  // notice about closed legs is left out.
  const isActive = useUserRoutes((s) => s.activeRouteId === route?.id);
  // Having no route counts as 0 and so leads to the same hint as an active route that is still
  // empty.
  const count = route?.waypoints.length ?? 0;
  if (route && count > 1) {
    // The route is made active before its tab is shown, because the hint may stand for a visible
    // route that nobody has chosen yet.
    const open = () => {
      useUserRoutes.getState().setActiveRouteId(route.id);
      showTab('route/route');
    };
    return (
      <>
        {isActive && <ClosedLegsNotice route={route} />}
        <Empty
          icon={Route}
          action={
            <>
              <NextHarbourButton />
              <Button onClick={open}>{t(texts.openRoute)}</Button>
            </>
          }
        >
          <b>{routeName(route) || t(planner.unnamedRoute)}</b>
          <p>{t(texts.passageIsSet)}</p>
        </Empty>
      </>
    );
  }
  const isFirst = count === 0;
  const [title, howTo] = isFirst
    ? [texts.begin, isTouched() ? texts.howToBeginByFinger : texts.howToBegin]
    : [texts.goOn, isTouched() ? texts.howToGoOnByFinger : texts.howToGoOn];
  return (
    <Empty
      icon={MapPin}
      action={
        isFirst ? (
          <Button
            leftSection={<Search size={16} aria-hidden />}
            onClick={() => openSearch({ isForHarbour: true })}
          >
            {t(texts.findHarbour)}
          </Button>
        ) : (
          <NextHarbourButton />
        )
      }
    >
      <b>{t(title)}</b>
      <p>{t(howTo)}</p>
    </Empty>
  );
}
