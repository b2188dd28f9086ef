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

/** The radius and opacity of the disc and the ring in one frame of the animation. */
function pulseAt(frame: number) {
  const progress = (frame % CYCLE_FRAMES) / CYCLE_FRAMES;
  return {
    discRadius: 48 * (progress < 0.4 ? progress / 0.4 : 1 - (progress - 0.4) / 0.6),
    discOpacity: 0.4 * (1 - progress),
    ringRadius: 120 * progress,
    ringOpacity: 0.8 * (1 - progress),
    ringWeight: 2 * (1 - progress),
  };
}

/** Moves the chart to each new target. A place, unlike an area, is marked with a pulsing ring for some five seconds. */
export function FlyToPulse({ target }: { target: FlyToTarget | null }) {
  const map = useMap();
  const lastSeq = useRef(-1);
  useEffect(() => {
    if (!target || target.seq === lastSeq.current) return;
    lastSeq.current = target.seq;
    const position = { lat: target.lat, lng: unwrapLongitude(target.lng, map.getCenter().lng) };
    flyToFreeChart(map, target);
    if (target.area || target.isReturn) return;
    const { signal } = target;
    const stop = () => void map.stop();
    signal?.addEventListener('abort', stop);

    const style = { interactive: false, color: AMBER, radius: 0, weight: 2 };
    const disc = circleMarker(position, { ...style, fillColor: AMBER, fillOpacity: 0.4 }).addTo(map);
    const ring = circleMarker(position, { ...style, fill: false, opacity: 0.8 }).addTo(map);
    let frame = 0;
    let request = 0;
    const remove = () => {
      disc.remove();
      ring.remove();
    };
    const draw = () => {
      const { discRadius, discOpacity, ringRadius, ringOpacity, ringWeight } = pulseAt(++frame);
      disc.setRadius(discRadius).setStyle({ fillOpacity: discOpacity });
      ring.setRadius(ringRadius).setStyle({ opacity: ringOpacity, weight: ringWeight });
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
