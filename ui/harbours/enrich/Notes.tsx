/*
 * Shows a description and, for a foreign one, a button that translates it and then switches
 * between both versions. The translation comes from the cache or is streamed from the language
 * model, and is kept in the cache afterwards. The original stays on screen until there is
 * translated text to replace it.
 */
import { Button } from '@mantine/core';
import { Languages } from 'lucide-react';
import { useState } from 'react';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { Failed } from '../../core/kit/phases';
import { useModelText } from '../../core/net/useModelText';
import styles from '../card/card.module.css';
import { translation as texts } from '../harbourTexts';
import { cachedTranslation, keepTranslation, streamTranslation } from './translation';

/** A place's description. If it isn't in the user's language and a language model is available, a button translates it. */
export function Notes({ text, isForeign }: { text: string; isForeign: boolean }) {
  return isForeign ? <Translatable text={text} /> : <div className={styles.notes}>{text}</div>;
}

function Translatable({ text }: { text: string }) {
  const t = useText();
  const language = useContentLanguage();
  const [isOriginal, setOriginal] = useState(false);
  // Language and text together identify the request, so that a change of either doesn't show the
  // translation of another text.
  const translated = useModelText(`${language} ${text}`, {
    read: () => cachedTranslation(text, language),
    write: (signal) => streamTranslation(text, language, signal),
    keep: (written) => keepTranslation(text, language, written),
  });
  const { phase, canWrite, write } = translated;
  // True as soon as the first words arrive, so a translation can be read while it is being
  // written.
  const isShown = !isOriginal && translated.text !== '';
  // Asks the model only while there is no translation; after that, a press just switches versions
  // and costs no request.
  const press = () => {
    if (translated.text) setOriginal(!isOriginal);
    else void write();
  };
  return (
    <>
      <div className={styles.notes}>{isShown ? translated.text : text}</div>
      {(canWrite || translated.text) && (
        <Button
          leftSection={<Languages size={16} aria-hidden />}
          disabled={phase === 'writing'}
          onClick={press}
        >
          {t(phase === 'writing' ? texts.translating : isShown ? texts.original : texts.translate)}
        </Button>
      )}
      {phase === 'failed' && <Failed title={t(texts.failed)} onRetry={write} />}
    </>
  );
}
