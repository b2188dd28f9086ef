import { create } from 'zustand';

/** The unsaved values in the fields of the settings panel, by storage key. */
export const useSettingsDraft = create<Readonly<Record<string, string>>>()(() => ({}));

/**
 * Changes a field of the settings panel without saving it: called by the field itself, and by panels that offer a value for it.
 */
export const fillSetting = (key: string, text: string) => useSettingsDraft.setState({ [key]: text });
