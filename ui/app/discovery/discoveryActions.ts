import { isPossiblePlace } from '../../../common/possible';
import { useAlarms } from '../../core/alarm/alarms';
import { onChangeOf } from '../../core/kit/reportFaults';
import { firstActiveWatch, useActiveWatches } from '../../core/session/activeWatches';
import { toggleOverlay, useOverlays } from '../../core/session/overlays';
import { flyTo } from '../../core/session/useFlyTo';
import { closeSidebar, openSidebar, showTab } from '../../core/session/useSidebar';
import type { DiscoveryAction } from './actionTags';
import { allTabs, offeredLayers } from './appFeatures';
import { highlightTourElement } from './useSpotlight';

/**
 * Alarms of this urgency or more suppress the assistant that explains the program, even when they are silenced: collision,
 * distress, man overboard.
 */
const EMERGENCY_URGENCY = 80;

/**
 * Panels and messages that are open only in an emergency. Not the buttons, which are always visible, nor the alarm strips,
 * because their alarms are checked separately.
 */
const EMERGENCY_PANELS = '[data-vital]:not(button, [data-alarm-strip])';

/** Whether there is an alarm or emergency, during which the assistant must not change anything on the screen. */
export const isUrgent = () =>
  useAlarms
    .getState()
    .raised.some(({ alarm, silenced }) => alarm.urgency >= EMERGENCY_URGENCY || (alarm.sound && !silenced)) ||
  document.querySelector(EMERGENCY_PANELS) !== null;

/** Aborts the animation with which the assistant last moved the chart. */
let flight = new AbortController();

onChangeOf(useAlarms, () => {
  if (isUrgent()) flight.abort();
});

const isZoom = (zoom: number) => zoom >= 2 && zoom <= 18;

/**
 * Moves the chart to a latitude, longitude and optional zoom: "48.4,-4.5,10". Ignores impossible positions. Does nothing while
 * a watch is on.
 */
function fly(param: string) {
  if (firstActiveWatch(useActiveWatches.getState())) return;
  const [lat = Number.NaN, lng = Number.NaN, zoom] = param
    .split(',')
    .map((part) => (part.trim() ? Number(part) : Number.NaN));
  if (isPossiblePlace({ lat, lng }) && (zoom === undefined || isZoom(zoom))) {
    flight = new AbortController();
    flyTo(lat, lng, zoom, flight.signal);
  }
}

const SIDEBAR: Readonly<Record<string, () => void>> = { open: openSidebar, close: closeSidebar };

const ACTIONS: Readonly<Record<DiscoveryAction['type'], (param: string) => void>> = {
  TAB(id) {
    if (allTabs().some((tab) => tab.id === id)) showTab(id);
  },
  OVERLAY(key) {
    if (offeredLayers().some((layer) => layer.key === key) && !useOverlays.getState()[key])
      toggleOverlay(key);
  },
  FLY: fly,
  SIDEBAR: (param) => SIDEBAR[param.toLowerCase()]?.(),
  HIGHLIGHT: highlightTourElement,
};

/** Carries out a demonstration on the screen. Unknown ids are ignored. */
export const executeDiscoveryAction = ({ type, param }: DiscoveryAction) => ACTIONS[type](param.trim());
