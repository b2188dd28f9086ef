export const ACTION_TAG_KINDS = ['TAB', 'OVERLAY', 'FLY', 'SIDEBAR', 'HIGHLIGHT'] as const;

/** Something to show on the screen: `{ type: 'TAB', param: 'route' }`, written as [TAB:route] in an answer. */
export interface DiscoveryAction {
  type: (typeof ACTION_TAG_KINDS)[number];
  param: string;
}

const ACTION_TAG_PATTERN = /\[([A-Z]+):([^\]]+)\]/g;
/** A bracket that stays open for longer opens no tag. */
const ACTION_TAG_MAX_BUFFER = 200;

const isTornTag = (text: string) =>
  ACTION_TAG_KINDS.some((kind) => `[${kind}:`.startsWith(text) || text.startsWith(`[${kind}:`));

/** Takes the tags out of an answer that comes in pieces, wherever these end. One parser for each answer. */
export class ActionTagParser {
  private held = '';

  feed(piece: string): { displayText: string; actions: DiscoveryAction[] } {
    const text = this.held + piece;
    const actions: DiscoveryAction[] = [];
    let displayText = '';
    let end = 0;
    for (const { 0: tag, 1: kind, 2: param = '', index } of text.matchAll(ACTION_TAG_PATTERN)) {
      displayText += text.slice(end, index);
      end = index + tag.length;
      const type = ACTION_TAG_KINDS.find((known) => known === kind);
      if (type) actions.push({ type, param });
    }
    const rest = text.slice(end);
    const open = rest.lastIndexOf('[');
    const isOpen = open > rest.lastIndexOf(']') && rest.length - open < ACTION_TAG_MAX_BUFFER;
    this.held = isOpen ? rest.slice(open) : '';
    return { displayText: displayText + (isOpen ? rest.slice(0, open) : rest), actions };
  }

  /** What was held back at the answer's end. A tag that broke off isn't for reading. */
  flush(): { displayText: string; actions: DiscoveryAction[] } {
    const displayText = isTornTag(this.held) ? '' : this.held;
    this.held = '';
    return { displayText, actions: [] };
  }
}

/** The text without what a tag leaves behind: empty lines, a list's mark, quotes with nothing between them. */
export const withoutTagLines = (text: string) =>
  text.replace(/^[ \t]*(?:[-*•]|\d+\.|`{2}|\*{4})[ \t]*$/gm, '').replace(/\n(?:[ \t]*\n){2,}/g, '\n\n');
