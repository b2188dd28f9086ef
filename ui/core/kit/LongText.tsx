import type { ComponentType, ReactNode } from 'react';
import { type ContentLanguage, useContentLanguage } from '../i18n/language';
import { useText } from '../i18n/texts';
import { Boundary } from './Boundary';
import { lazyView } from './lazyView';
import { Waiting } from './phases';
import { boundary } from './texts';

interface Shown<T> {
  children: (texts: T) => ReactNode;
}

type LongTexts<T> = Record<ContentLanguage, ComponentType<Shown<T>>>;

/** Texts too long for the tables: a file for each language, fetched when it is first shown. */
export function longTexts<T>(english: () => Promise<T>, french: () => Promise<T>): LongTexts<T> {
  const viewOf = (load: () => Promise<T>) =>
    lazyView<Shown<T>>(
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

/** Shows long texts in the interface's language, and in their place that they are loading or have failed. */
export function LongText<T>({ of, children }: { of: LongTexts<T> } & Shown<T>) {
  const language = useContentLanguage();
  const View = of[language];
  return (
    <Boundary key={language}>
      <View>{children}</View>
    </Boundary>
  );
}
