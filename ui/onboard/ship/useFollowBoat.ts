/*
 * Holds one switch shared by the whole page, off at each start because nothing stores it.
 */
import { create } from 'zustand';

/** Whether the chart follows the boat. */
export const useFollowBoat = create<{ isOn: boolean }>()(() => ({ isOn: false }));

export const toggleFollowBoat = () => useFollowBoat.setState(({ isOn }) => ({ isOn: !isOn }));
export const stopFollowingBoat = () => useFollowBoat.setState({ isOn: false });
