/**
 * The elements that match a selector and are rendered. Skips rows that the browser doesn't render because of
 * `content-visibility: auto`: measuring them would force a layout of each.
 */
export const drawnElements = (root: ParentNode, selector: string) =>
  [...root.querySelectorAll(selector)].filter((element) =>
    element.checkVisibility({ contentVisibilityAuto: true }),
  );
