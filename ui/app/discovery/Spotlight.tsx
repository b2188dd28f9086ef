import { useEffect, useRef } from 'react';
import { createPortal } from 'react-dom';
import { useAlarms } from '../../core/alarm/alarms';
import { raisePanelAround } from '../../core/kit/floating';
import styles from './discovery.module.css';
import { isUrgent } from './discoveryActions';
import { useSpotlight } from './spotlight';

const MARGIN_PX = 6;

/** A ring round the control that is spoken of. It follows it, and lets every press through. */
export function Spotlight() {
  const find = useSpotlight((s) => s.find);
  const ring = useRef<HTMLDivElement>(null);
  const isHeldBack = useAlarms(isUrgent);
  useEffect(() => {
    if (!find || isHeldBack) return;
    let request = 0;
    let isInSight = false;
    const follow = () => {
      request = requestAnimationFrame(follow);
      const marked = find();
      if (!ring.current) return;
      ring.current.hidden = !marked;
      if (!marked) return;
      if (!isInSight) {
        raisePanelAround(marked);
        marked.scrollIntoView({ block: 'nearest', inline: 'nearest' });
        isInSight = true;
      }
      const { x, y, width, height } = marked.getBoundingClientRect();
      Object.assign(ring.current.style, {
        left: `${x - MARGIN_PX}px`,
        top: `${y - MARGIN_PX}px`,
        width: `${width + 2 * MARGIN_PX}px`,
        height: `${height + 2 * MARGIN_PX}px`,
      });
    };
    follow();
    return () => cancelAnimationFrame(request);
  }, [find, isHeldBack]);
  if (!find || isHeldBack) return null;
  return createPortal(<div ref={ring} className={styles.ring} data-ring hidden aria-hidden />, document.body);
}
