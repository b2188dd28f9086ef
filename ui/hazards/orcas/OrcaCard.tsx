import { useEffect } from 'react';
import { formatPosition } from '../../core/i18n/format';
import { type ContentLanguage, useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { fullDateText } from '../../core/i18n/times';
import { AiMarkdownText } from '../../core/kit/AiMarkdownText';
import kit from '../../core/kit/kit.module.css';
import { webAddress } from '../../core/map/markup';
import { useModelText } from '../../core/net/useModelText';
import { FactRows } from '../../harbours/card/FactRows';
import type { OrcaEvent } from './orcaEvent';
import { orcas as texts } from './orcaTexts';
import { noticeTranslation } from './translateNotice';

/** Popup content: one report of orcas. "AVURNAV" is the source of those from Portuguese notices to sailors. */
export function OrcaCard({ event }: { event: OrcaEvent }) {
  const t = useText();
  const language = useContentLanguage();
  const { source, title, timeMs, endMs, reference, url, lat, lng } = event;
  const page = url && webAddress(url);
  return (
    <>
      {source === 'AVURNAV' && title && <Translation title={title} language={language} />}
      <div lang={source === 'AVURNAV' ? 'pt' : undefined}>{title}</div>
      <FactRows
        rows={[
          [texts.reported, timeMs !== null && fullDateText(timeMs, language)],
          [texts.expires, endMs !== null && fullDateText(endMs, language)],
          [texts.position, formatPosition(lat, lng)],
          [texts.reference, reference],
        ]}
      />
      {page && (
        <a href={page} target="_blank" rel="noreferrer">
          {t(texts.source)} →
        </a>
      )}
      <div className={kit.note}>{t(texts.from)}</div>
    </>
  );
}

/**
 * The notice translated into the interface's language. Requested automatically from the language model; nothing is shown
 * without one.
 */
function Translation({ title, language }: { title: string; language: ContentLanguage }) {
  const t = useText();
  const { canWrite, phase, text, write } = useModelText(
    `${language} ${title}`,
    noticeTranslation(title, language),
  );
  const isDue = canWrite && phase === 'idle';
  // biome-ignore lint/correctness/useExhaustiveDependencies: starts once
  useEffect(() => {
    if (isDue) void write();
  }, [isDue]);
  return (
    text && (
      <div>
        <AiMarkdownText text={text} />
        <div className={kit.note}>{t(texts.translated)}</div>
      </div>
    )
  );
}
