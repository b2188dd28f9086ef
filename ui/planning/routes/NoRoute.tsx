import { Route } from 'lucide-react';
import { useText } from '../../core/i18n/texts';
import { Empty } from '../../core/kit/phases';
import { planner } from './texts';

/** Stands where something is told of the active route, until there is one that leads somewhere. */
export function NoRoute() {
  const t = useText();
  return <Empty icon={Route}>{t(planner.noRouteSelected)}</Empty>;
}
