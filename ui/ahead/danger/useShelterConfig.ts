import * as v from 'valibot';
import { create } from 'zustand';
import { storedValue } from '../../core/store/storedValue';

/** Settings of the shelter search, and the interval at which the weather on the active route is checked. */
export interface ShelterConfig {
  /** Maximum distance of a shelter from the route. */
  corridorWidthNm: number;
  maxCandidates: number;
  /** Anchorages with a lower protection score, 0 to 100, are left out. */
  minProtectionScore: number;
  alertPollMinutes: number;
}

export const SHELTER_CONFIG_KEY = 'brivanta-shelter-config';

export const SHELTER_CONFIG_DEFAULTS: Readonly<ShelterConfig> = {
  corridorWidthNm: 20,
  maxCandidates: 8,
  minProtectionScore: 30,
  alertPollMinutes: 15,
};

/** Range and step of `alertPollMinutes` in the settings. */
export const POLL_MINUTES = { min: 5, max: 360, step: 5 } as const;

const between = (key: keyof ShelterConfig, min: number, max: number) =>
  v.fallback(v.pipe(v.number(), v.minValue(min), v.maxValue(max)), SHELTER_CONFIG_DEFAULTS[key]);

const stored = storedValue<ShelterConfig>(
  SHELTER_CONFIG_KEY,
  v.object({
    corridorWidthNm: between('corridorWidthNm', 1, 200),
    maxCandidates: between('maxCandidates', 1, 50),
    minProtectionScore: between('minProtectionScore', 0, 100),
    alertPollMinutes: between('alertPollMinutes', POLL_MINUTES.min, POLL_MINUTES.max),
  }),
  SHELTER_CONFIG_DEFAULTS,
);

interface ShelterConfigStore {
  config: ShelterConfig;
  updateConfig(change: Partial<ShelterConfig>): void;
}

export const useShelterConfig = create<ShelterConfigStore>()((set, get) => ({
  config: stored.read(),
  updateConfig(change) {
    const config = { ...get().config, ...change };
    set({ config });
    stored.write(config);
  },
}));
