import { Fragment, memo } from 'react';
import { useText } from '../../core/i18n/texts';
import { AiMarkdownText } from '../../core/kit/AiMarkdownText';
import type { FoundPassage } from '../../core/kit/createConversation';
import styles from './discovery.module.css';
import { executeDiscoveryAction } from './discoveryActions';
import { discoveryChat as texts } from './discoveryTexts';
import { actionsFor } from './whatIsThere';

/** In the manual only the program's own labels stand in quotes. */
const LABEL = /("[^"]+"|«[^»]+»)/;

const withoutQuotes = (quoted: string) => quoted.slice(1, -1).trim();

/** A section of the manual. What it names and the program can show is a button that does so. */
export const ManualSection = memo(({ passage: { section, text } }: { passage: FoundPassage }) => {
  const t = useText();
  const labels = text.split(LABEL).flatMap((part, i) => (i % 2 === 1 ? [withoutQuotes(part)] : []));
  const withButtons = (plain: string) =>
    plain.split(LABEL).map((part, i) => {
      const actions = i % 2 === 1 ? actionsFor(withoutQuotes(part), labels) : [];
      return actions.length > 0 ? (
        <button
          key={i}
          type="button"
          className={styles.label}
          aria-label={t(texts.show, { name: withoutQuotes(part) })}
          onClick={() => actions.forEach(executeDiscoveryAction)}
        >
          {withoutQuotes(part)}
        </button>
      ) : (
        <Fragment key={i}>{part}</Fragment>
      );
    });
  return (
    <>
      <b>{section}</b>
      <AiMarkdownText text={text} hasVerdicts={false} plain={withButtons} />
    </>
  );
});
