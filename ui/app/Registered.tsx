import { type ComponentType, type ReactNode, useCallback } from 'react';
import { type LoadView, type Place, useTrue } from '../core/feature';
import { Boundary, ButtonFailed, type PartFailure } from '../core/kit/Boundary';
import { lazyView } from '../core/kit/lazyView';
import { WaitingSoon } from '../core/kit/phases';
import { ReportState, type StateReporter } from '../core/net/reportState';
import { useOverlays } from '../core/session/overlays';
import { reportViewState } from '../core/session/useViewStates';
import { panelsAt } from './features';

/** A view registered by a feature: a layer or a panel. */
export interface Entry {
  id: string;
  useShown?: () => boolean;
  view: LoadView;
}

const views = new WeakMap<LoadView, ComponentType>();

/** Returns the component of a `LoadView`. It is cached, because React would remount a new component type at every render. */
export function viewOf(load: LoadView, waiting?: ReactNode): ComponentType {
  const view = load.loaded ?? views.get(load) ?? lazyView(load, waiting);
  views.set(load, view);
  return view;
}

interface RegisteredProps {
  entry: Entry;
  switchKey?: string;
  /** Shown in place of the view if that fails. */
  failed?: ComponentType<PartFailure>;
  /** Shown in place of the view while its code loads. */
  waiting?: ReactNode;
}

/**
 * Renders a registered view while it should be shown. Catches its errors, and stores the load state that it reports.
 */
export function Registered(registered: RegisteredProps) {
  const { entry, failed } = registered;
  return (
    <Reporting id={entry.id}>
      <Boundary failed={failed}>
        <WhileShown {...registered} />
      </Boundary>
    </Reporting>
  );
}

/**
 * Stores the load state that views inside report, under the id of their layer or panel. It is shown at the layer's
 * switch.
 */
export function Reporting({ id, children }: { id: string; children: ReactNode }) {
  const report = useCallback<StateReporter>((...state) => reportViewState(id, ...state), [id]);
  return <ReportState value={report}>{children}</ReportState>;
}

/** Whether a view is shown: decided by its `useShown` hook or, without one, by its switch. */
export function useIsShown({ useShown }: Pick<Entry, 'useShown'>, switchKey?: string): boolean {
  const isOn = useOverlays((s) => switchKey === undefined || s[switchKey] === true);
  const isShownByHook = (useShown ?? useTrue)();
  return useShown ? isShownByHook : isOn;
}

/**
 * Renders a view while it should be shown. Needs an error boundary around itself, because `useShown` can fail too. The boundary
 * inside is unmounted when the view is hidden, so that a failed view is tried again when it is next shown.
 */
function WhileShown({ entry, switchKey, failed, waiting }: RegisteredProps) {
  if (!useIsShown(entry, switchKey)) return null;
  const View = viewOf(entry.view, waiting);
  return (
    <Boundary failed={failed}>
      <View />
    </Boundary>
  );
}

/** Replaces failed views at places that only have room for a button. Elsewhere a notice replaces them. */
const FAILED: Partial<Record<Place, ComponentType<PartFailure>>> = {
  'chart-foot': ButtonFailed,
  'chart-buttons': ButtonFailed,
  'top-bar': ButtonFailed,
};

/** Only tabs show a loading state. */
const waitingAt = (place: Place) => place.startsWith('tab:') && <WaitingSoon />;

/** Renders all panels that features have registered for a place. */
export function PanelsAt({ place }: { place: Place }) {
  return panelsAt(place).map((panel) => (
    <Registered
      key={panel.id}
      entry={panel}
      switchKey={panel.switch}
      failed={FAILED[place]}
      waiting={waitingAt(place)}
    />
  ));
}
