/**
 * The elements that are drawn. Of a long list whose far rows have `content-visibility: auto` these are the near ones: to
 * measure the others would lay out each of them.
 */
export const drawnElements = (root: ParentNode, selector: string) =>
  [...root.querySelectorAll(selector)].filter((element) =>
    element.checkVisibility({ contentVisibilityAuto: true }),
  );
