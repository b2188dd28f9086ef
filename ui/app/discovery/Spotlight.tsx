/*
 * Draws the assistant's ring from the `find` function in the `useSpotlight` store. While `find` is
 * set and nothing urgent is on, an effect looks the control up again in each animation frame and
 * writes its position straight to the ring's style, without rendering. A new `find` or a change of
 * urgency restarts the effect.
 */
import { useEffect, useRef } from 'react';
import { createPortal } from 'react-dom';
import { useAlarms } from '../../core/alarm/alarms';
import { raisePanelAround } from '../../core/kit/panelOrder';
import styles from './discovery.module.css';
import { isUrgent } from './discoveryActions';
import { useSpotlight } from './useSpotlight';

const MARGIN_PX = 6;

/**
 * A ring round the control that the assistant explains. It follows the control when that moves, and lets clicks
 * through.
 */
export function Spotlight() {
  const find = useSpotlight((s) => s.find);
  const ring = useRef<HTMLDivElement>(null);
  const isSuppressed = useAlarms(isUrgent);
  useEffect(() => {
    if (!find || isSuppressed) return;
    let request = 0;
    // Scrolling happens once for each `find`; repeated in each frame, it would pull the page back
    // whenever the user scrolls away.
    let wasScrolledTo = false;
    const follow = () => {
      // Requested before the early returns, so that the loop goes on while the control is missing.
      request = requestAnimationFrame(follow);
      const control = find();
      if (!ring.current) return;
      ring.current.hidden = !control;
      if (!control) return;
      if (!wasScrolledTo) {
        raisePanelAround(control);
        control.scrollIntoView({ block: 'nearest', inline: 'nearest' });
        wasScrolledTo = true;
      }
      const { x, y, width, height } = control.getBoundingClientRect();
      Object.assign(ring.current.style, {
        left: `${x - MARGIN_PX}px`,
        top: `${y - MARGIN_PX}px`,
        width: `${width + 2 * MARGIN_PX}px`,
        height: `${height + 2 * MARGIN_PX}px`,
      });
    };
    follow();
    return () => cancelAnimationFrame(request);
  }, [find, isSuppressed]);
  if (!find || isSuppressed) return null;
  return createPortal(<div ref={ring} className={styles.ring} data-ring hidden aria-hidden />, document.body);
}
