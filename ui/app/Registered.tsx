import { type ComponentType, type ReactNode, useCallback } from 'react';
import type { LoadView, Place } from '../core/feature';
import { Boundary, ButtonFailed, type PartFailure } from '../core/kit/Boundary';
import { lazyView } from '../core/kit/lazyView';
import { WaitingSoon } from '../core/kit/phases';
import { ReportState, type StateReporter } from '../core/net/reportState';
import { useOverlays } from '../core/session/overlays';
import { reportViewState } from '../core/session/useViewStates';
import { panelsAt } from './features';

/** What layers and panels have in common. */
export interface Entry {
  id: string;
  useShown?: () => boolean;
  view: LoadView;
}

const views = new WeakMap<LoadView, ComponentType>();

/** Cached: a new component type would make React rebuild the view at every draw. */
export function viewOf(load: LoadView, waiting?: ReactNode): ComponentType {
  const view = load.loaded ?? views.get(load) ?? lazyView(load, waiting);
  views.set(load, view);
  return view;
}

interface RegisteredProps {
  entry: Entry;
  switchKey?: string;
  /** Shows that the view failed. */
  failed?: ComponentType<PartFailure>;
  /** Stands in its place until its code is there. */
  waiting?: ReactNode;
}

/** One view of a feature, while it is shown. Contains its faults, and reports its load state to the shell. */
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

/** What a view inside tells of its load state stands at its layer's switch. */
export function Reporting({ id, children }: { id: string; children: ReactNode }) {
  const report = useCallback<StateReporter>((...told) => reportViewState(id, ...told), [id]);
  return <ReportState value={report}>{children}</ReportState>;
}

/** Whether its switch is on, or its own hook says so. */
export function useIsShown({ useShown }: Pick<Entry, 'useShown'>, switchKey?: string): boolean {
  const isOn = useOverlays((s) => switchKey === undefined || s[switchKey] === true);
  const shown = (useShown ?? useAlways)();
  return useShown ? shown : isOn;
}

/** What decides whether the view is shown can fail too. A view that failed is forgotten once it isn't shown. */
function WhileShown({ entry, switchKey, failed, waiting }: RegisteredProps) {
  if (!useIsShown(entry, switchKey)) return null;
  const View = viewOf(entry.view, waiting);
  return (
    <Boundary failed={failed}>
      <View />
    </Boundary>
  );
}

const useAlways = () => true;

/** Elsewhere a notice has room. */
const FAILED: Partial<Record<Place, ComponentType<PartFailure>>> = {
  'chart-foot': ButtonFailed,
  'chart-buttons': ButtonFailed,
  'top-bar': ButtonFailed,
};

/** Over a slow link a tab says that it loads. */
const waitingAt = (place: Place) => place.startsWith('tab:') && <WaitingSoon />;

/** Everything that features have put in one place. */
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
