import { PanelRightOpen } from 'lucide-react';
import { useText } from '../../core/i18n/texts';
import { IconButton } from '../../core/kit/IconButton';
import { askAgent } from '../../core/session/askAgent';
import { agent as texts } from '../texts';

/** The button that moves the conversation from the panel over the chart into the sidebar. */
export function ExpandChat() {
  const t = useText();
  return <IconButton icon={PanelRightOpen} label={t(texts.expandToSidebar)} onClick={() => askAgent()} />;
}
