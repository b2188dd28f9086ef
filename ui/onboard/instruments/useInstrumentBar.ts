import * as v from 'valibot';
import { create } from 'zustand';
import { foldOpenPanel } from '../../core/session/chartPanels';
import { closeSidebar, hasRoomForOne } from '../../core/session/useSidebar';
import { storedValue, workspaceKey } from '../../core/store/storedValue';

const storedIsOpen = storedValue(workspaceKey('brivanta-instruments-visible'), v.boolean(), false);

/** Whether the bar with the boat's instruments is open. */
export const useInstrumentBar = create<{ isOpen: boolean }>()(() => ({ isOpen: storedIsOpen.read() }));

export function toggleInstruments() {
  const isOpen = !useInstrumentBar.getState().isOpen;
  useInstrumentBar.setState({ isOpen });
  if (isOpen) foldOpenPanel();
  if (isOpen && hasRoomForOne()) closeSidebar();
  storedIsOpen.write(isOpen);
}
