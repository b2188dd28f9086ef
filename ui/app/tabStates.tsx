import { useLayoutEffect } from 'react';
import { create } from 'zustand';
import type { Tab } from '../core/feature';
import { Boundary } from '../core/kit/Boundary';
import { tabs } from './features';

interface TabState {
  shown: boolean;
  badge: number;
  dot: boolean;
  alarm: boolean;
}

/** What the features' own hooks tell of their tabs, also while the sidebar is closed. */
export const useTabStates = create<Record<string, TabState>>()(() => ({}));

/** Whether any tab has to be seen to now. */
export const useHasAlarm = () =>
  useTabStates((states) => Object.values(states).some(({ shown, alarm }) => shown && alarm));

const useAlways = () => true;
const useNothing = () => 0;
const useNever = () => false;

/** Runs a tab's hooks apart from the bar: one that fails takes only the tab's marks along. */
function TabHooks({ tab }: { tab: Tab }) {
  const { id, useShown = useAlways, useBadge = useNothing, useDot = useNever, useAlarm = useNever } = tab;
  const shown = useShown();
  const badge = useBadge();
  const dot = useDot();
  const alarm = useAlarm();
  useLayoutEffect(
    () => useTabStates.setState({ [id]: { shown, badge, dot, alarm } }),
    [id, shown, badge, dot, alarm],
  );
  return null;
}

const Nothing = () => null;

export const AllTabHooks = () =>
  tabs.map((tab) => (
    <Boundary key={tab.id} failed={Nothing}>
      <TabHooks tab={tab} />
    </Boundary>
  ));
