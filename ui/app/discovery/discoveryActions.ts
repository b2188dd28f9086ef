import { isPossiblePlace } from '../../../common/possible';
import { useAlarms } from '../../core/alarm/alarms';
import { onChangeOf } from '../../core/kit/reportFaults';
import { useInEarnest, watchInEarnest } from '../../core/session/inEarnest';
import { toggleOverlay, useOverlays } from '../../core/session/overlays';
import { flyTo } from '../../core/session/useFlyTo';
import { closeSidebar, openSidebar, showTab } from '../../core/session/useSidebar';
import type { DiscoveryAction } from './actionTags';
import { highlightTourElement } from './spotlight';
import { allTabs, offeredLayers } from './whatIsThere';

/** From here on an alarm keeps the chart for itself also when it was silenced: collision, distress, man overboard. */
const KEEPS_CHART = 80;

/** Panels and messages of what saves lives. The strips are the alarms' own. */
const EMERGENCY = '[data-vital]:not(button, [data-alarm-strip])';

/** Whether something is more urgent than to learn how the program works. */
export const isUrgent = () =>
  useAlarms
    .getState()
    .raised.some(({ alarm, silenced }) => alarm.urgency >= KEEPS_CHART || (alarm.sound && !silenced)) ||
  document.querySelector(EMERGENCY) !== null;

let flight = new AbortController();

onChangeOf(useAlarms, () => {
  if (isUrgent()) flight.abort();
});

const isZoom = (zoom: number) => zoom >= 2 && zoom <= 18;

/** "48.4,-4.5,10" or without the zoom. What is no place on earth is left alone, and so is the chart while a watch is on. */
function fly(param: string) {
  if (watchInEarnest(useInEarnest.getState())) return;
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

/** Shows something on the screen. What the program doesn't have changes nothing. */
export const executeDiscoveryAction = ({ type, param }: DiscoveryAction) => ACTIONS[type](param.trim());
