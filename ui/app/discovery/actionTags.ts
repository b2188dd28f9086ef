export const ACTION_TAG_KINDS = ['TAB', 'OVERLAY', 'FLY', 'SIDEBAR', 'HIGHLIGHT'] as const;

/**
 * A demonstration on the screen, by the assistant that explains the program. The language model requests it with a tag in its
 * reply, such as [TAB:route].
 */
export interface DiscoveryAction {
  type: (typeof ACTION_TAG_KINDS)[number];
  param: string;
}

const ACTION_TAG_PATTERN = /\[([A-Z]+):([^\]]{1,200})\]/g;
/** Maximum length of a tag that isn't complete yet. Longer text after an open bracket isn't a tag. */
const ACTION_TAG_MAX_BUFFER = 200;

const isIncompleteTag = (text: string) =>
  ACTION_TAG_KINDS.some((kind) => `[${kind}:`.startsWith(text) || text.startsWith(`[${kind}:`));

/** Removes the tags from a streamed reply and returns them as actions. Use a new parser for each reply. */
export class ActionTagParser {
  /** The end of the text so far, if that may be the beginning of a tag. */
  private buffer = '';

  feed(piece: string): { displayText: string; actions: DiscoveryAction[] } {
    const text = this.buffer + piece;
    const actions: DiscoveryAction[] = [];
    let displayText = '';
    let end = 0;
    for (const { 0: tag, 1: kind, 2: param = '', index } of text.matchAll(ACTION_TAG_PATTERN)) {
      displayText += text.slice(end, index);
      end = index + tag.length;
      const type = ACTION_TAG_KINDS.find((actionKind) => actionKind === kind);
      if (type) actions.push({ type, param });
    }
    const textAfterTags = text.slice(end);
    const open = textAfterTags.lastIndexOf('[');
    const isOpen =
      open > textAfterTags.lastIndexOf(']') && textAfterTags.length - open < ACTION_TAG_MAX_BUFFER;
    this.buffer = isOpen ? textAfterTags.slice(open) : '';
    return { displayText: displayText + (isOpen ? textAfterTags.slice(0, open) : textAfterTags), actions };
  }

  /** Returns the buffered text at the end of the reply, unless it is an incomplete tag. */
  flush(): { displayText: string; actions: DiscoveryAction[] } {
    const displayText = isIncompleteTag(this.buffer) ? '' : this.buffer;
    this.buffer = '';
    return { displayText, actions: [] };
  }
}

/** Removes what tags leave behind: empty list items, empty Markdown for code and bold text, and surplus blank lines. */
export const withoutTagLines = (text: string) =>
  text.replace(/^[ \t]*(?:[-*•]|\d+\.|`{2}|\*{4})[ \t]*$/gm, '').replace(/\n(?:[ \t]*\n){2,}/g, '\n\n');
