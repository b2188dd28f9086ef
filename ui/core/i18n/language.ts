import { create } from 'zustand';
import { readText, writeText } from '../store/smallStore';

/** The two languages that texts, content tables and prompts are written in. */
export type ContentLanguage = 'en' | 'fr';

export const SUPPORTED_LANGUAGES = [
  { code: 'en', label: 'EN', name: 'English' },
  { code: 'fr', label: 'FR', name: 'Français' },
] as const;

const STORED_CHOICE = 'brivanta-lang';

interface LanguageStore {
  /** May name a region, or a language that has no texts: "fr-FR", "de". */
  language: string;
  choose(language: string): void;
}

/** "FR-fr" and "fr-fr" are both "fr-FR". */
function canonical(code: string): string {
  const [language = '', region] = code.split('-');
  return region ? `${language.toLowerCase()}-${region.toUpperCase()}` : language.toLowerCase();
}

function remember(language: string) {
  try {
    writeText(STORED_CHOICE, language);
  } catch {
    // Without storage the language lasts until the page closes.
  }
}

/** Some systems name theirs "en-US@posix", with which no number can be written. */
function isLanguage(code: string): boolean {
  try {
    return Intl.getCanonicalLocales(code).length > 0;
  } catch {
    return false;
  }
}

export function detectLanguage(candidates: readonly (string | null | undefined)[]): string {
  return candidates.map((code) => canonical(code ?? '')).find(isLanguage) ?? 'en';
}

export const useLanguage = create<LanguageStore>()((set) => {
  const system = typeof navigator === 'undefined' ? [] : [...(navigator.languages ?? []), navigator.language];
  const language = detectLanguage([readText(STORED_CHOICE), ...system]);
  remember(language);
  return {
    language,
    choose(code) {
      const chosen = canonical(code);
      remember(chosen);
      set({ language: chosen });
    },
  };
});

function contentLanguageOf(language: string): ContentLanguage {
  return language.startsWith('fr') ? 'fr' : 'en';
}

export function useContentLanguage(): ContentLanguage {
  return useLanguage((s) => contentLanguageOf(s.language));
}

/** For code outside views. A view uses the hook, so that it is redrawn when the language changes. */
export function contentLanguage(): ContentLanguage {
  return contentLanguageOf(useLanguage.getState().language);
}
