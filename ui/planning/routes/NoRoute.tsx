import { Route } from 'lucide-react';
import { useText } from '../../core/i18n/texts';
import { Empty } from '../../core/kit/phases';
import { routeList } from './routeTexts';

/** Shown in place of a panel that needs an active route with at least two waypoints. */
export function NoRoute() {
  const t = useText();
  return <Empty icon={Route}>{t(routeList.noRouteSelected)}</Empty>;
}
