import { circleMarker } from 'leaflet';
import { useEffect, useRef } from 'react';
import { useMap } from 'react-leaflet';
import { unwrapLongitude } from '../../../common/sphere';
import { flyToFreeChart } from './flight';
import type { FlyToTarget } from './flyToTarget';

const AMBER = '#fbbf24';
const FLIGHT_MS = 600;
const CYCLE_FRAMES = 90;
const PULSE_FRAMES = 300;

/** How the disc and the ring look in one frame of the pulse. */
function pulseAt(frame: number) {
  const g = (frame % CYCLE_FRAMES) / CYCLE_FRAMES;
  return {
    discRadius: 48 * (g < 0.4 ? g / 0.4 : 1 - (g - 0.4) / 0.6),
    discOpacity: 0.4 * (1 - g),
    ringRadius: 120 * g,
    ringOpacity: 0.8 * (1 - g),
    ringWeight: 2 * (1 - g),
  };
}

/** Flies to each new target and marks a single place for some five seconds. */
export function FlyToPulse({ target }: { target: FlyToTarget | null }) {
  const map = useMap();
  const handled = useRef(-1);
  useEffect(() => {
    if (!target || target.seq === handled.current) return;
    handled.current = target.seq;
    const at = { lat: target.lat, lng: unwrapLongitude(target.lng, map.getCenter().lng) };
    flyToFreeChart(map, target);
    if (target.area) return;
    const { signal } = target;
    const stop = () => void map.stop();
    signal?.addEventListener('abort', stop);

    const still = { interactive: false, color: AMBER, radius: 0, weight: 2 };
    const disc = circleMarker(at, { ...still, fillColor: AMBER, fillOpacity: 0.4 }).addTo(map);
    const ring = circleMarker(at, { ...still, fill: false, opacity: 0.8 }).addTo(map);
    let frame = 0;
    let request = 0;
    const remove = () => {
      disc.remove();
      ring.remove();
    };
    const draw = () => {
      const look = pulseAt(++frame);
      disc.setRadius(look.discRadius).setStyle({ fillOpacity: look.discOpacity });
      ring.setRadius(look.ringRadius).setStyle({ opacity: look.ringOpacity, weight: look.ringWeight });
      if (frame < PULSE_FRAMES) request = requestAnimationFrame(draw);
      else remove();
    };
    const timer = setTimeout(draw, FLIGHT_MS);
    return () => {
      clearTimeout(timer);
      cancelAnimationFrame(request);
      signal?.removeEventListener('abort', stop);
      remove();
    };
  }, [map, target]);
  return null;
}
