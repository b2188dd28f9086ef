import { Route } from 'lucide-react';
import { useText } from '../../core/i18n/texts';
import { Empty } from '../../core/kit/phases';
import { routeList } from './routeTexts';
import { useHasArrived } from './useUserRoutes';

/** Shown in place of a panel that needs an active route with at least two waypoints, or one whose end is still ahead. */
export function NoRoute() {
  const t = useText();
  const hasArrived = useHasArrived();
  return <Empty icon={Route}>{t(hasArrived ? routeList.arrived : routeList.noRouteSelected)}</Empty>;
}
