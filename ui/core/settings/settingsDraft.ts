import { create } from 'zustand';

/** What stands in the fields of the settings panel, by the settings' keys, until it is saved. */
export const useSettingsDraft = create<Readonly<Record<string, string>>>()(() => ({}));

/** A panel beside a field can fill it. */
export const fillSetting = (key: string, text: string) => useSettingsDraft.setState({ [key]: text });
