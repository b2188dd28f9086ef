import { ArrowDownToLine, ArrowUpToLine, type LucideIcon, Sun, Sunrise, Sunset } from 'lucide-react';
import type { CSSProperties } from 'react';
import type { LatLng } from '../../../common/sphere';
import { utcOffsetHours } from '../../../common/utcOffset';
import { HOUR_MS } from '../../../common/utcTime';
import { formatWithUnit } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { Tooltip } from '../../core/kit/Tooltip';
import { useNow } from '../../core/kit/useNow';
import { polarDay } from '../../geo/time/polarDay';
import { computeSunTimes } from '../../geo/time/sun';
import { formatUtcOffsetHours } from '../../geo/time/timeZoneAt';
import styles from '../planning.module.css';
import { routeStats } from '../routes/routeTexts';
import { UV_CATEGORY_COLORS, UV_CATEGORY_LABELS, uvCategory } from './uvIndex';
import { nextHighTide, nextLowTide, type TideExtreme, type TideExtremes } from './worldTides';

const MINUTE_MS = 60_000;

/** An icon with a value. The hint is its tooltip, and its first line the icon's label. */
function Badge({ icon: Icon, hint, children }: { icon: LucideIcon; hint: string; children: string }) {
  return (
    <Tooltip content={hint}>
      <span className={styles.badge}>
        <Icon size={12} aria-label={hint.split('\n')[0]} />
        {children}
      </span>
    </Tooltip>
  );
}

/** A place's offset from UTC, and today's sunrise and sunset in its local time, if there are any. */
export function SunTimesBadge({ waypoint: { lat, lng }, timeZone }: { waypoint: LatLng; timeZone: string }) {
  const t = useText();
  const now = new Date(useNow(HOUR_MS));
  const offset = utcOffsetHours(timeZone, now);
  const sun = computeSunTimes(lat, lng, now, offset);
  const allDay = polarDay(sun);
  const utcOffset = (
    <Tooltip content={timeZone}>
      <span>UTC{formatUtcOffsetHours(offset)}</span>
    </Tooltip>
  );
  if (allDay)
    return (
      <>
        {utcOffset}
        <span>{t(allDay)}</span>
      </>
    );
  return (
    <>
      {utcOffset}
      <Badge icon={Sunrise} hint={t(routeStats.sunrise)}>
        {sun.sunrise}
      </Badge>
      <Badge icon={Sunset} hint={t(routeStats.sunset)}>
        {sun.sunset}
      </Badge>
    </>
  );
}

export function UvIndexBadge({ uvIndex }: { uvIndex?: number | null }) {
  const t = useText();
  if (uvIndex === null || uvIndex === undefined) return null;
  const category = uvCategory(uvIndex);
  return (
    <span className="scaled" style={{ '--scale': UV_CATEGORY_COLORS[category] } as CSSProperties}>
      <Badge icon={Sun} hint={t(UV_CATEGORY_LABELS[category])}>
        {`UV ${Math.round(uvIndex)}`}
      </Badge>
    </span>
  );
}

/** The next high and low water, in the place's local time. */
export function TideBadge({ tides, timeZone }: { tides?: TideExtremes | null; timeZone: string }) {
  const t = useText();
  const now = useNow(MINUTE_MS);
  if (!tides) return null;
  const sources = [tides.station, tides.copyright].filter(Boolean);
  const badge = (icon: LucideIcon, label: string, tide: TideExtreme | null) =>
    tide && (
      <Badge icon={icon} hint={[label, ...sources].join('\n')}>
        {`${formatWithUnit(tide.height, 'm', 1)} ${formatTideTime(tide.dt, timeZone)}`}
      </Badge>
    );
  const high = nextHighTide(tides, now);
  const low = nextLowTide(tides, now);
  if (!high && !low) return null;
  return (
    <span className={styles.tides}>
      {badge(ArrowUpToLine, t(routeStats.nextHigh), high)}
      {badge(ArrowDownToLine, t(routeStats.nextLow), low)}
      {tides.datum && (
        <Tooltip content={t(routeStats.tideDatum)}>
          <span>{tides.datum}</span>
        </Tooltip>
      )}
    </span>
  );
}

/** Formats seconds since 1970 as a clock time: "13:42". */
export function formatTideTime(dt: number, timeZone?: string): string {
  const clock = { hour: '2-digit', minute: '2-digit', hourCycle: 'h23', timeZone } as const;
  return new Date(dt * 1000).toLocaleTimeString([], clock);
}
