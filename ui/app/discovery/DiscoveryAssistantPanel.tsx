import { useEffect, useLayoutEffect, useRef } from 'react';
import { useText } from '../../core/i18n/texts';
import { Boundary } from '../../core/kit/Boundary';
import { Conversation } from '../../core/kit/Conversation';
import { switches } from '../features';
import { withoutTagLines } from './actionTags';
import { useHiddenSwitches } from './appFeatures';
import styles from './discovery.module.css';
import { isUrgent } from './discoveryActions';
import { discoveryStarters, discoveryChat as texts } from './discoveryTexts';
import { ManualSection } from './ManualSection';
import { Spotlight } from './Spotlight';
import { useDiscoveryChat } from './useDiscoveryChat';
import { watchVisibleControls } from './visibleControls';

/** The layer switches that are offered only under a condition, with the hook that checks it. */
const conditionalSwitches = switches.flatMap(({ key, useOffered }) =>
  useOffered ? [{ key, useOffered }] : [],
);

/**
 * The discovery assistant: a conversation about the program, which also demonstrates on the screen what it explains.
 */
export function DiscoveryAssistantPanel() {
  const t = useText();
  const panel = useRef<HTMLDivElement>(null);
  const isEmpty = useDiscoveryChat((s) => s.messages.length === 0);
  useEffect(() => {
    // Not on touch screens, whose keyboard would cover the suggested questions.
    const canFocus = matchMedia('(any-pointer: fine)').matches && !isUrgent();
    if (canFocus) panel.current?.querySelector('textarea')?.focus();
  }, []);
  useEffect(watchVisibleControls, []);
  return (
    <div ref={panel} className={styles.window} data-assistant>
      {conditionalSwitches.map(({ key, useOffered }) => (
        <Boundary key={key} failed={Nothing}>
          <OfferedHook switchKey={key} useOffered={useOffered} />
        </Boundary>
      ))}
      {isEmpty && <p className={styles.intro}>{t(texts.subtitle)}</p>}
      <Conversation
        conversation={useDiscoveryChat}
        placeholder={t(texts.placeholder)}
        starters={[
          {
            title: t(texts.tryAsking),
            questions: Object.values(discoveryStarters).map((question) => t(question)),
          },
        ]}
        textOf={withoutTagLines}
        passage={ManualSection}
      />
      <Spotlight />
    </div>
  );
}

const Nothing = () => null;

/** Runs the hook of one switch and stores its result for code outside of views. */
function OfferedHook({ switchKey, useOffered }: { switchKey: string; useOffered: () => boolean }) {
  const isOffered = useOffered();
  useLayoutEffect(() => useHiddenSwitches.setState({ [switchKey]: !isOffered }), [switchKey, isOffered]);
  return null;
}
