/*
 * Renders one point of the tidal-stream atlas as a table with a row for each hour from high water.
 * The rows come from the springs table `ve`, and the neap rates are looked up in `me` under the
 * same index, so both must start at the same hour. `HIGH_WATER_COLUMN` turns an index into an
 * hour, which labels the row and decides whether it is highlighted. The component keeps no state:
 * the layer that opens the popup passes the point and the hour.
 */
import type { CSSProperties } from 'react';
import { formatLatLng, formatNumber } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { UNKNOWN } from '../../core/kit/Figures';
import kit from '../../core/kit/kit.module.css';
import { atlas as texts } from '../oceanTexts';
import { HIGH_WATER_COLUMN, type TidalStreamAtlasPoint, tidalStreamSpeedColor } from './atlas';
import { atlasHourText } from './C2dCurrentsLegend';
import styles from './streams.module.css';

/**
 * Popup content: the hourly tidal streams at a point of the atlas, at springs (`ve`, "vives-eaux") and neaps (`me`,
 * "mortes-eaux"). `hour`, counted from high water, is highlighted.
 */
export function AtlasTable({ point, hour }: { point: TidalStreamAtlasPoint; hour: number | null }) {
  const t = useText();
  // `ref` is the reference port's name. It is read from inside `point` because React gives a prop
  // called `ref` a meaning of its own, so the fields can't simply be spread into props.
  const { name, zone, ref: port, lat, lng, source, ve, me } = point;
  // Index 0 is six hours before high water and index 6 is high water itself, so `hour` 2
  // highlights index 8. With `hour` null no row matches. `|| undefined` makes React omit
  // `data-chosen`, which it would otherwise write out as "false", and a selector for the bare
  // attribute would then match each row. A neap rate missing from `me` shows as unknown instead of
  // as 0. The column heads use their English text as key, so these four texts must differ from
  // each other.
  return (
    <div className={styles.table}>
      <b>
        {t(texts.heading)} · {name}
      </b>
      <span className={kit.soft}>
        {zone} · {formatLatLng(lat, lng, 5)}
      </span>
      <span>{t(texts.reference, { port })}</span>
      <table>
        <thead>
          <tr>
            {[texts.hour, texts.springs, texts.direction, texts.neaps].map((head) => (
              <th key={head[0]} scope="col">
                {t(head)}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {ve.map(([rate, direction], column) => (
            <tr key={column} data-chosen={column - HIGH_WATER_COLUMN === hour || undefined}>
              <th scope="row">{atlasHourText(column - HIGH_WATER_COLUMN, t)}</th>
              <td className="scaled" style={{ '--scale': tidalStreamSpeedColor(rate) } as CSSProperties}>
                {formatNumber(rate, 1)}
              </td>
              <td>{direction}</td>
              <td>{me?.[column] ? formatNumber(me[column][0], 1) : UNKNOWN}</td>
            </tr>
          ))}
        </tbody>
      </table>
      <small className={kit.soft}>
        {t(texts.source, { source: typeof source === 'string' ? source : t(source) })}
      </small>
    </div>
  );
}
