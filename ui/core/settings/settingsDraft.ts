import { create } from 'zustand';

/** The unsaved values in the fields of the settings panel, by storage key. */
export const useSettingsDraft = create<Readonly<Record<string, string>>>()(() => ({}));

/** Changes a field of the settings panel without saving it: for the field itself, and for panels that offer values. */
export const fillSetting = (key: string, text: string) => useSettingsDraft.setState({ [key]: text });
