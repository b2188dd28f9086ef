import { Fragment, memo } from 'react';
import { useText } from '../../core/i18n/texts';
import { AiMarkdownText } from '../../core/kit/AiMarkdownText';
import type { FoundPassage } from '../../core/kit/createConversation';
import { useOverlays } from '../../core/session/overlays';
import type { DiscoveryAction } from './actionTags';
import styles from './discovery.module.css';
import { executeDiscoveryAction } from './discoveryActions';
import { discoveryChat as texts } from './discoveryTexts';
import { partAtLabels } from './labels';
import { pointAt, useOnScreen } from './onScreen';
import { actionsFor } from './whatIsThere';

/** A section of the manual. What it names and the program can show is a button that does so. */
export const ManualSection = memo(({ passage: { section, text } }: { passage: FoundPassage }) => {
  const withButtons = (plain: string) =>
    partAtLabels(plain, text).map(({ text, label }, i) =>
      label ? (
        <Label key={i} quoted={text} name={label.name} actions={actionsFor(label.name, label.beside)} />
      ) : (
        <Fragment key={i}>{text}</Fragment>
      ),
    );
  return (
    <>
      <b>{section}</b>
      <AiMarkdownText text={text} hasVerdicts={false} plain={withButtons} />
    </>
  );
});

interface LabelProps {
  quoted: string;
  name: string;
  actions: readonly DiscoveryAction[];
}

/** Opens what is named, or points at it where only the sailor may press. */
function Label({ quoted, name, actions }: LabelProps) {
  const t = useText();
  const isOnScreen = useOnScreen(({ names }) => names.has(name));
  if (actions.length === 0 && !isOnScreen) return quoted;
  const press = () => {
    // A layer that is on has a panel of the same name, as often as not.
    const isDone = actions.some(({ type, param }) => type === 'OVERLAY' && useOverlays.getState()[param]);
    const isPointedAt = (isDone || actions.length === 0) && pointAt(name);
    if (!isPointedAt) actions.forEach(executeDiscoveryAction);
  };
  return (
    <button type="button" className={styles.label} aria-label={t(texts.show, { name })} onClick={press}>
      {name}
    </button>
  );
}
