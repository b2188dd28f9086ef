import { useEffect, useLayoutEffect, useRef } from 'react';
import type { LayerSwitch } from '../../core/feature';
import { useText } from '../../core/i18n/texts';
import { Boundary } from '../../core/kit/Boundary';
import { Conversation } from '../../core/kit/Conversation';
import { switches } from '../features';
import { withoutTagLines } from './actionTags';
import styles from './discovery.module.css';
import { isUrgent } from './discoveryActions';
import { discoveryStarters, discoveryChat as texts } from './discoveryTexts';
import { ManualSection } from './ManualSection';
import { lookAtScreen } from './onScreen';
import { Spotlight } from './Spotlight';
import { useDiscoveryChat } from './useDiscoveryChat';
import { useWithheld } from './whatIsThere';

const hookedLayers = switches.filter(({ useOffered }) => useOffered);

/** Questions about the program, answered and shown on the screen. */
export function DiscoveryAssistantPanel() {
  const t = useText();
  const window = useRef<HTMLDivElement>(null);
  const isEmpty = useDiscoveryChat((s) => s.messages.length === 0);
  useEffect(() => {
    // A finger's keyboard would hide the questions to begin with.
    const isTyping = matchMedia('(any-pointer: fine)').matches && !isUrgent();
    if (isTyping) window.current?.querySelector('textarea')?.focus();
  }, []);
  useEffect(lookAtScreen, []);
  return (
    <div ref={window} className={styles.window} data-assistant>
      {hookedLayers.map((layer) => (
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

/** Only a view can ask whether a switch is offered now. */
function OfferedHook({ layer: { key, useOffered = useAlways } }: { layer: LayerSwitch }) {
  const isOffered = useOffered();
  useLayoutEffect(() => useWithheld.setState({ [key]: !isOffered }), [key, isOffered]);
  return null;
}
