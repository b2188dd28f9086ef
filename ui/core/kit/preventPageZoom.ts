/**
 * Prevents the browser's pinch zoom, which would move alarms out of sight. Browsers report a pinch on a trackpad as a
 * wheel event with Ctrl. The chart still zooms by it, and Ctrl and + still enlarge the page. Returns the clean-up.
 */
export function preventPageZoom(): () => void {
  const onWheel = (event: WheelEvent) => event.ctrlKey && event.preventDefault();
  addEventListener('wheel', onWheel, { passive: false, capture: true }); // popups stop the event's propagation
  return () => removeEventListener('wheel', onWheel, true);
}
