/*
 * Runs the assistant's commands through `executeDiscoveryAction` and reads the result from the
 * stores of the chart and the sidebar. It also checks `isUrgent` with alarms that are raised,
 * silenced and ended. The stores are shared by all tests here, so each test sets or restores the
 * state that it depends on.
 */
import { expect, test, vi } from 'vitest';
import { setAlarm, silenceAlarm } from '../../core/alarm/alarms';
import { setActiveWatch } from '../../core/session/activeWatches';
import { useFlyTo } from '../../core/session/useFlyTo';
import { useSidebar } from '../../core/session/useSidebar';
import type { DiscoveryAction } from './actionTags';
import { executeDiscoveryAction, isUrgent } from './discoveryActions';

// The assistant's language model writes such commands into its replies.
test.each([
  ['48.4,-4.5,10', { lat: 48.4, lng: -4.5, zoom: 10 }],
  [' 48.4, -4.5 ', { lat: 48.4, lng: -4.5 }],
  ['-17.5,-149.6,12,more', { lat: -17.5, lng: -149.6, zoom: 12 }],
  ['48.4', null],
  ['north,west', null],
  ['48.4,,10', null],
  ['95,0', null],
  ['10,181', null],
  ['0,0', null], // stands for an unknown position
  ['48.4,-4.5,95', null], // no such zoom
])('the place to which [FLY:%s] moves the chart is %o', (param, place) => {
  // Otherwise the target of the case before could remain and hide that a command was ignored.
  useFlyTo.setState({ target: null });
  executeDiscoveryAction({ type: 'FLY', param });
  const { target } = useFlyTo.getState();
  // A partial match, so that the target may hold more than the place.
  if (place) expect(target).toMatchObject(place);
  else expect(target).toBeNull();
});

test('the assistant does not move the chart while a watch is on', () => {
  useFlyTo.setState({ target: null });
  setActiveWatch('anchor', ['Anchor watch', 'Veille au mouillage']);
  executeDiscoveryAction({ type: 'FLY', param: '48.4,-4.5,10' });
  // The watch ends before the check, so that a failed check doesn't leave it on for later tests.
  setActiveWatch('anchor', null);
  expect(useFlyTo.getState().target).toBeNull();
});

test('actions with unknown ids are ignored', () => {
  const actions: DiscoveryAction[] = [
    { type: 'SIDEBAR', param: 'close' },
    { type: 'TAB', param: 'nonsense' },
    { type: 'OVERLAY', param: 'showNonsense' },
    { type: 'SIDEBAR', param: 'wide' },
  ];
  actions.forEach(executeDiscoveryAction);
  expect(useSidebar.getState()).toEqual({ isOpen: false, chosen: {} });
  // The capital letter is intended: the parameter of SIDEBAR is compared in lower case.
  executeDiscoveryAction({ type: 'SIDEBAR', param: 'Open' });
  expect(useSidebar.getState().isOpen).toBe(true);
});

test.each([
  { alarm: 'the anchor', urgency: 60, staysUrgent: false },
  { alarm: 'a man overboard', urgency: 100, staysUrgent: true },
])(
  'an alarm for $alarm suppresses the assistant; also when silenced: $staysUrgent',
  ({ alarm, urgency, staysUrgent }) => {
    // `isUrgent` also searches the document for emergency panels when no alarm is urgent. The stub
    // finds none, so that the alarm alone decides.
    vi.stubGlobal('document', { querySelector: () => null });
    const record = { id: alarm, urgency, sound: { gain: 0.5, tones: [[880, 400]] } } as const;
    expect(isUrgent()).toBe(false);
    setAlarm(record, true);
    // Urgency 60 is below the limit of 80, so the anchor alarm counts only through its sound,
    // until it is silenced. At 100 the sound doesn't matter.
    expect(isUrgent()).toBe(true);
    silenceAlarm(alarm);
    expect(isUrgent()).toBe(staysUrgent);
    // Ends the alarm, because the next case expects to start without one.
    setAlarm(record, false);
  },
);
