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
  /** A language code, which may have a region or stand for a language without texts: "fr-FR", "de". */
  language: string;
  choose(language: string): void;
}

/** Normalises the case of a language code: "fr-fr" becomes "fr-FR". */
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

/** Whether `Intl` accepts the code. It throws for "en-US@posix", which some systems report. */
function isLanguage(code: string): boolean {
  try {
    return Intl.getCanonicalLocales(code).length > 0;
  } catch {
    return false;
  }
}

/** The first valid language code of a list; "en" if there is none. */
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

/** French, or English for every other language. */
function contentLanguageOf(language: string): ContentLanguage {
  return language.startsWith('fr') ? 'fr' : 'en';
}

export function useContentLanguage(): ContentLanguage {
  return useLanguage((s) => contentLanguageOf(s.language));
}

/** The current language, for code outside views. A view uses the hook, which redraws it when the language changes. */
export function contentLanguage(): ContentLanguage {
  return contentLanguageOf(useLanguage.getState().language);
}
