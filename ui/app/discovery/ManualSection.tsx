import { Fragment, memo } from 'react';
import { useText } from '../../core/i18n/texts';
import { AiMarkdownText } from '../../core/kit/AiMarkdownText';
import type { FoundPassage } from '../../core/kit/createConversation';
import { useOverlays } from '../../core/session/overlays';
import { actionsFor } from './actionsForLabel';
import type { DiscoveryAction } from './actionTags';
import styles from './discovery.module.css';
import { executeDiscoveryAction } from './discoveryActions';
import { discoveryChat as texts } from './discoveryTexts';
import { splitAtLabels } from './labels';
import { pointAt, useVisibleControls } from './visibleControls';

/**
 * A section of the manual in the assistant's reply. Where its text names a control of the program, the name is a button that
 * shows the control.
 */
export const ManualSection = memo(({ passage: { section, text } }: { passage: FoundPassage }) => {
  const withButtons = (plain: string) =>
    splitAtLabels(plain, text).map(({ text, label }, i) =>
      label ? (
        <Label key={i} quoted={text} name={label.name} actions={actionsFor(label.name, label.context)} />
      ) : (
        <Fragment key={i}>{text}</Fragment>
      ),
    );
  return (
    <>
      <b>{section}</b>
      <AiMarkdownText text={text} highlightsVerdicts={false} plain={withButtons} />
    </>
  );
});

interface LabelProps {
  quoted: string;
  name: string;
  actions: readonly DiscoveryAction[];
}

/** A label as a button: a press opens what it names, or points at the control if only the user should press it. */
function Label({ quoted, name, actions }: LabelProps) {
  const t = useText();
  const isOnScreen = useVisibleControls(({ names }) => names.has(name));
  if (actions.length === 0 && !isOnScreen) return quoted;
  const press = () => {
    // If the layer is on already, the label probably stands for its panel, which often has the same name.
    const isLayerOn = actions.some(({ type, param }) => type === 'OVERLAY' && useOverlays.getState()[param]);
    const isPointedAt = (isLayerOn || actions.length === 0) && pointAt(name);
    if (!isPointedAt) actions.forEach(executeDiscoveryAction);
  };
  return (
    <button type="button" className={styles.label} aria-label={t(texts.show, { name })} onClick={press}>
      {name}
    </button>
  );
}
