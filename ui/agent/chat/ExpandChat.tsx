import { PanelRightOpen } from 'lucide-react';
import { useText } from '../../core/i18n/texts';
import { IconButton } from '../../core/kit/IconButton';
import { askAgent } from '../../core/session/askAgent';
import { agent as texts } from '../texts';

/** Goes on with the conversation in the sidebar. */
export function ExpandChat() {
  const t = useText();
  return <IconButton icon={PanelRightOpen} label={t(texts.expandToSidebar)} onClick={() => askAgent()} />;
}
