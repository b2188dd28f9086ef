/** The stacking order of the panels over the chart. */

/** All panels that were opened or pressed, the topmost last. One list for the window. */
let raisedPanels: HTMLElement[] = [];

function raise(panel: HTMLElement) {
  raisedPanels = [...raisedPanels.filter((other) => other !== panel && other.isConnected), panel];
  raisedPanels.forEach((element, rank) => {
    element.style.zIndex = `calc(var(--layer-panels) + ${rank})`;
  });
}

/** Brings the panel that contains an element in front of the other panels. */
export function raisePanelAround(element: Element) {
  const panel = raisedPanels.find((candidate) => candidate.contains(element));
  if (panel) raise(panel);
}

/** Brings a panel to the front if another panel covers its centre. Returns whether it did. */
export function raiseIfCovered(panelId: string): boolean {
  const content = document.getElementById(panelId);
  const panel = content && raisedPanels.find((candidate) => candidate.contains(content));
  if (!panel) return false;
  const { x, y, width, height } = panel.getBoundingClientRect();
  const topElement = document.elementFromPoint(x + width / 2, y + height / 2);
  const isCovered = raisedPanels.some((other) => other !== panel && other.contains(topElement));
  if (isCovered) raise(panel);
  return isCovered;
}

/** Ref callback of a panel: brings it in front of the other panels when it opens and when it is pressed. */
export function raiseOnPressRef(panel: HTMLElement | null) {
  if (!panel) return;
  const onPress = () => raise(panel);
  onPress();
  panel.addEventListener('pointerdown', onPress, true);
  return () => panel.removeEventListener('pointerdown', onPress, true);
}
