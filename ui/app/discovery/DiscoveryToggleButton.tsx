/*
 * Shows whether the discovery assistant is open and passes presses on to `pressDiscovery`.
 */
import { MessageCircleQuestionMark } from 'lucide-react';
import { useText } from '../../core/i18n/texts';
import { IconButton } from '../../core/kit/IconButton';
import { discovery } from './texts';
import { pressDiscovery, useDiscovery } from './useDiscovery';

/** The top bar's button for the discovery assistant. */
export function DiscoveryToggleButton() {
  const t = useText();
  // The state lives in the shared store, so the button also follows when the assistant is opened
  // or closed elsewhere.
  const isOpen = useDiscovery((s) => s.isOpen);
  return (
    <IconButton
      icon={MessageCircleQuestionMark}
      label={t(discovery.tooltip)}
      size={40}
      iconSize={20}
      aria-pressed={isOpen}
      data-tour="tour-discovery-button"
      onClick={pressDiscovery}
    />
  );
}
