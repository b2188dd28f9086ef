import { create } from 'zustand';

/** Whether the panel with the demonstrations is open. */
export const useSimulationPanel = create<{ isOpen: boolean }>()(() => ({ isOpen: false }));

export const toggleSimulationPanel = () => useSimulationPanel.setState(({ isOpen }) => ({ isOpen: !isOpen }));
