import { Evented, type LeafletEventHandlerFn } from 'leaflet';

const isolated = new WeakMap<LeafletEventHandlerFn, LeafletEventHandlerFn>();

/** Cached by handler, so that Leaflet can remove it again. */
function isolate(handler: LeafletEventHandlerFn): LeafletEventHandlerFn {
  const known = isolated.get(handler);
  if (known) return known;
  const safe: LeafletEventHandlerFn = function (this: unknown, event) {
    try {
      handler.call(this, event);
    } catch (error) {
      reportError(error);
    }
  };
  isolated.set(handler, safe);
  isolated.set(safe, safe);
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
 * Leaflet calls all who listen to an event in one loop, which the first that throws would end: one layer's fault would
 * keep the others from being drawn.
 */
export function isolateHandlers() {
  Evented.include({ _on: withIsolated(_on), _off: withIsolated(_off), _listens: withIsolated(_listens) });
}
