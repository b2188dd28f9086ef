import type { ComponentType, ReactNode } from 'react';
import { type ContentLanguage, useContentLanguage } from '../i18n/language';
import { useText } from '../i18n/texts';
import { Boundary } from './Boundary';
import { lazyView } from './lazyView';
import { Waiting } from './phases';
import { boundary } from './texts';

interface LongTextChildren<T> {
  children: (texts: T) => ReactNode;
}

type LongTexts<T> = Record<ContentLanguage, ComponentType<LongTextChildren<T>>>;

/** Defines texts that are too long for the text tables: one file for each language, loaded when it is first shown. */
export function longTexts<T>(english: () => Promise<T>, french: () => Promise<T>): LongTexts<T> {
  const viewOf = (load: () => Promise<T>) =>
    lazyView<LongTextChildren<T>>(
      async () => {
        const texts = await load();
        return ({ children }) => children(texts);
      },
      <Loading />,
    );
  return { en: viewOf(english), fr: viewOf(french) };
}

function Loading() {
  const t = useText();
  return <Waiting>{t(boundary.loading)}</Waiting>;
}

/** Shows long texts in the current language. `children` gets them once they are loaded. */
export function LongText<T>({ texts, children }: { texts: LongTexts<T> } & LongTextChildren<T>) {
  const language = useContentLanguage();
  const View = texts[language];
  return (
    <Boundary key={language}>
      <View>{children}</View>
    </Boundary>
  );
}
