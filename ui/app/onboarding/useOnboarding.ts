import * as v from 'valibot';
import { create } from 'zustand';
import { storedText, storedValue } from '../../core/store/storedValue';
import { OnboardingProfile } from './profile';

const onboarded = storedText('brivanta-onboarded', v.picklist(['true', '']), '');
const savedProfile = storedValue('brivanta-onboarding-profile', v.nullable(OnboardingProfile), null);

interface OnboardingStore {
  /** Whether the questions were answered or skipped. If so, they aren't shown again. */
  completed: boolean;
  profile: OnboardingProfile | null;
  completeOnboarding(profile: OnboardingProfile): void;
  skipOnboarding(): void;
}

/** Whether the questions of the first start are done, and their answers. */
export const useOnboarding = create<OnboardingStore>()((set) => ({
  completed: onboarded.read() === 'true',
  profile: savedProfile.read(),
  completeOnboarding(profile) {
    set({ completed: true, profile });
    onboarded.write('true');
    savedProfile.write(profile);
  },
  skipOnboarding() {
    set({ completed: true });
    onboarded.write('true');
  },
}));
