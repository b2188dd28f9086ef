import { Evented, type LeafletEventHandlerFn } from 'leaflet';

/** The wrapper of each handler. Cached, so that `off` removes the same function that `on` has added. */
const wrappers = new WeakMap<LeafletEventHandlerFn, LeafletEventHandlerFn>();

/** Wraps a handler so that it reports its errors instead of throwing them. */
function isolate(handler: LeafletEventHandlerFn): LeafletEventHandlerFn {
  const wrapper = wrappers.get(handler);
  if (wrapper) return wrapper;
  const safe: LeafletEventHandlerFn = function (this: unknown, event) {
    try {
      handler.call(this, event);
    } catch (error) {
      reportError(error);
    }
  };
  wrappers.set(handler, safe);
  wrappers.set(safe, safe); // Leaflet passes some handlers through twice
  return safe;
}

const { _on, _off, _listens } = Evented.prototype as unknown as Record<
  '_on' | '_off' | '_listens',
  (type: string, handler?: LeafletEventHandlerFn, ...rest: unknown[]) => unknown
>;

const withIsolated = (method: typeof _on) =>
  function (this: Evented, type: string, handler?: LeafletEventHandlerFn, ...rest: unknown[]) {
    return typeof handler === 'function'
      ? method.call(this, type, isolate(handler), ...rest)
      : method.call(this, type);
  };

/**
 * Patches Leaflet so that an error in one event handler doesn't keep the others from being called: one faulty layer would
 * otherwise stop the rest of the chart from being drawn.
 */
export function isolateHandlers() {
  Evented.include({ _on: withIsolated(_on), _off: withIsolated(_off), _listens: withIsolated(_listens) });
}
