interface Options {
  /** Names of buttons that aren't pressed. */
  avoid: RegExp;
  /** Text that shows a fault of the program. */
  wrong: RegExp;
}

/**
 * Presses everything in the page that opens something: tabs, panels, sections, and the switches of layers. It finds them in the
 * page: first those that are there, then whatever each of them has revealed. Of a long list it opens only the first rows.
 * Returns the names of what it has opened, and the faults that were then visible, each once.
 *
 * Playwright sends this function to the page as text, so it must not use anything else from this file.
 */
export async function openEverything({ avoid, wrong }: Options) {
  const OPENERS =
    '[role=tab], [role=switch], [aria-expanded]:not(input), summary, :is(header, main) button[aria-pressed]:not(fieldset *)';
  const LONG_LIST = 8;
  const LONGEST_LOAD_MS = 1000;

  const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

  /** Without figures, which change while the page is open. */
  const plain = (text: string | null) => (text ?? '').replace(/[\d.,:\s]+/g, ' ').trim();
  const labelOf = (element: Element) => plain(element.getAttribute('aria-label') || element.textContent);
  const placeOf = (element: Element | null): string =>
    element ? `${placeOf(element.parentElement)}${plain(element.getAttribute('aria-label'))}/` : '';
  /** Identifies an opener, also after the page has drawn it again. */
  const nameOf = (opener: Element) => {
    const { tab, head = '' } = { ...(opener as HTMLElement).dataset, ...opener.parentElement?.dataset };
    return `${placeOf(opener.parentElement).replace(/\/+/g, '/')}${tab ?? (head || labelOf(opener))}`;
  };

  const visibleOpeners = () =>
    [...document.querySelectorAll<HTMLElement>(OPENERS)].filter(
      (opener) => opener.checkVisibility() && !opener.matches(':disabled') && !avoid.test(labelOf(opener)),
    );
  const isOpen = (opener: HTMLElement) =>
    opener.matches('[aria-expanded=true], [aria-selected=true], [aria-pressed=true], :checked, [open] > *');

  /** Waits until what was opened is loaded. */
  async function loaded() {
    const start = performance.now();
    const isLoading = () =>
      [...document.querySelectorAll('[class*=waitingLine]')].some((line) => line.checkVisibility());
    do await pause(30);
    while (isLoading() && performance.now() - start < LONGEST_LOAD_MS);
    await new Promise(requestAnimationFrame);
  }
  let layer = '';
  async function open(opener: HTMLElement) {
    if (isOpen(opener)) return;
    if (opener.role === 'switch') {
      // One layer at a time, because all of them together make the page slow.
      const last = visibleOpener(layer);
      if (last && isOpen(last)) last.click();
      layer = nameOf(opener);
    }
    opener.click();
    await loaded();
  }

  /** The openers that were found, each with those that were open then, so that it can be found again. */
  const openWith = new Map<string, string[]>();
  const unopened: string[] = [];
  function findMore() {
    const openNow = visibleOpeners().filter(isOpen).map(nameOf);
    const lists = new Map<string, Element[]>();
    for (const opener of visibleOpeners()) {
      const isRow = opener.role !== 'tab' && opener.role !== 'switch';
      const list = isRow ? placeOf(opener.parentElement) + opener.className : nameOf(opener);
      lists.set(list, [...(lists.get(list) ?? []), opener]);
    }
    for (const list of lists.values()) {
      for (const name of list.slice(0, list.length > LONG_LIST ? 2 : LONG_LIST).map(nameOf)) {
        if (openWith.has(name)) continue;
        openWith.set(name, openNow);
        unopened.push(name);
      }
    }
  }
  const visibleOpener = (name: string) => visibleOpeners().find((opener) => nameOf(opener) === name);
  /** Returns the opener. If it has disappeared, opens again what was open when it was found. */
  async function find(name: string): Promise<HTMLElement | undefined> {
    for (const other of openWith.get(name) ?? []) {
      const opener = visibleOpener(name);
      if (opener) return opener;
      const closed = visibleOpener(other);
      if (closed) await open(closed);
    }
    return visibleOpener(name);
  }

  const faults = new Map<string, string>();
  function lookForFaults(lastOpened: string) {
    const texts: [text: string, element: Element | null][] = [];
    const walker = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
    while (walker.nextNode())
      texts.push([walker.currentNode.nodeValue ?? '', walker.currentNode.parentElement]);
    for (const name of ['aria-label', 'aria-valuetext', 'title'])
      for (const element of document.querySelectorAll(`[${name}]`))
        texts.push([element.getAttribute(name) ?? '', element]);
    for (const [text, element] of texts) {
      if (!wrong.test(text) || faults.has(text) || element?.matches('script, style')) continue;
      faults.set(text, `${lastOpened}: ${text} (${element?.parentElement?.textContent?.slice(0, 200)})`);
    }
  }

  const opened: string[] = [];
  const heads: string[] = [];
  async function openAllFound() {
    for (let name = unopened.pop(); name !== undefined; name = unopened.pop()) {
      const opener = await find(name);
      if (!opener) continue;
      if (opener.matches('[role=tab], [data-head] > *')) heads.push(name);
      await open(opener);
      opened.push(name);
      lookForFaults(name);
      findMore();
    }
  }
  findMore();
  await openAllFound();
  // On a busy computer a tab or panel can load after it was searched, so each is opened a second time.
  for (const name of heads) {
    const head = await find(name);
    if (head) await open(head);
    findMore();
  }
  await openAllFound();
  return { opened, faults: [...faults.values()] };
}
