/**
 * Connects to the address in a setting, and connects again when the setting changes. `changeEvent` is sent at each change in this
 * window. Returns the clean-up function, which calls `connectTo` with an empty address.
 */
export function followEndpoint(
  changeEvent: 'signalk-endpoint-change' | 'pypilot-endpoint-change',
  readEndpoint: () => string,
  connectTo: (endpoint: string) => void,
): () => void {
  const update = () => connectTo(readEndpoint());
  update();
  addEventListener(changeEvent, update);
  addEventListener('storage', update); // a change in another window
  return () => {
    removeEventListener(changeEvent, update);
    removeEventListener('storage', update);
    connectTo('');
  };
}
