import { useEffect, useLayoutEffect, useRef } from 'react';
import type { LayerSwitch } from '../../core/feature';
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

const conditionalSwitches = switches.filter(({ useOffered }) => useOffered);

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
      {conditionalSwitches.map((layer) => (
        <Boundary key={layer.key} failed={Nothing}>
          <OfferedHook layer={layer} />
        </Boundary>
      ))}
      {isEmpty && <p className={styles.intro}>{t(texts.subtitle)}</p>}
      <Conversation
        of={useDiscoveryChat}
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
const useAlways = () => true;

/** Runs the hook that tells whether a switch is offered, and stores the result for the code outside of views. */
function OfferedHook({ layer: { key, useOffered = useAlways } }: { layer: LayerSwitch }) {
  const isOffered = useOffered();
  useLayoutEffect(() => useHiddenSwitches.setState({ [key]: !isOffered }), [key, isOffered]);
  return null;
}
