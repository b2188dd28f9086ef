/**
 * Two fingers spread on a trackpad come as a wheel with Ctrl, and would enlarge the page until alarms are out of sight.
 * The chart still zooms by it, and Ctrl with + enlarges the text. Returns the clean-up.
 */
export function keepPageWhole(): () => void {
  const onWheel = (event: WheelEvent) => event.ctrlKey && event.preventDefault();
  addEventListener('wheel', onWheel, { passive: false });
  return () => removeEventListener('wheel', onWheel);
}
