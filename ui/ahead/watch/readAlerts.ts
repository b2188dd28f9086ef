import { create } from 'zustand';
import { DAY_MS } from '../../../common/utcTime';
import type { RouteWeatherAlert } from '../danger/forecastChanges';
import type { PredictiveAlert } from './predictiveAlerts';

type Alert = PredictiveAlert | RouteWeatherAlert;

/** The same alert has the same key after each check. A worse one, or one of another day, is a new alert. */
const keyOf = ({ type, severity, timeMs, ...alert }: Alert) =>
  `${('danger' in alert && alert.danger) || type} ${severity} ${Math.floor(timeMs / DAY_MS)}`;

/** The alerts that the sailor has read. They are folded away, but stay counted as long as they hold. */
const useReadKeys = create<{ keys: ReadonlySet<string> }>()(() => ({ keys: new Set() }));

export const markAsRead = (alerts: readonly Alert[]) =>
  useReadKeys.setState(({ keys }) => ({ keys: new Set([...keys, ...alerts.map(keyOf)]) }));

/** Splits the alerts into new ones and those that the sailor has read. */
export function useReadAlerts<T extends Alert>(alerts: readonly T[]): { unread: T[]; read: T[] } {
  const keys = useReadKeys((s) => s.keys);
  const isRead = (alert: T) => keys.has(keyOf(alert));
  return { unread: alerts.filter((alert) => !isRead(alert)), read: alerts.filter(isRead) };
}
