import { useLayoutEffect } from 'react';
import { create } from 'zustand';
import { type Tab, useTrue } from '../core/feature';
import { Boundary } from '../core/kit/Boundary';
import { tabs } from './features';

interface TabState {
  isShown: boolean;
  badge: number;
  dot: boolean;
  alarm: boolean;
}

/**
 * The state of each tab, by its id: what its hooks in `feature.tsx` return. Updated also while the sidebar is closed.
 */
export const useTabStates = create<Record<string, TabState>>()(() => ({}));

/** Whether any visible tab has an alarm. */
export const useHasAlarm = () =>
  useTabStates((states) => Object.values(states).some(({ isShown, alarm }) => isShown && alarm));

const useNothing = () => 0;
const useNever = () => false;

/**
 * Runs the hooks of one tab and stores their results. A component of its own, so that an error affects only this tab.
 */
function TabHooks({ tab }: { tab: Tab }) {
  const { id, useShown = useTrue, useBadge = useNothing, useDot = useNever, useAlarm = useNever } = tab;
  const isShown = useShown();
  const badge = useBadge();
  const dot = useDot();
  const alarm = useAlarm();
  useLayoutEffect(
    () => useTabStates.setState({ [id]: { isShown, badge, dot, alarm } }),
    [id, isShown, badge, dot, alarm],
  );
  return null;
}

const Nothing = () => null;

/** Runs the hooks of all tabs. Renders nothing. */
export const AllTabHooks = () =>
  tabs.map((tab) => (
    <Boundary key={tab.id} failed={Nothing}>
      <TabHooks tab={tab} />
    </Boundary>
  ));
