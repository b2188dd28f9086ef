/**
 * Two fingers spread on a trackpad come as a wheel with Ctrl, and would enlarge the page until alarms are out of sight.
 * The chart still zooms by it, and Ctrl with + enlarges the text. It comes first: a popup keeps its wheel to itself.
 * Returns the clean-up.
 */
export function preventPageZoom(): () => void {
  const onWheel = (event: WheelEvent) => event.ctrlKey && event.preventDefault();
  addEventListener('wheel', onWheel, { passive: false, capture: true });
  return () => removeEventListener('wheel', onWheel, true);
}
