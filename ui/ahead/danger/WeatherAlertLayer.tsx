import { divIcon, type LayerGroup, marker } from 'leaflet';
import { TriangleAlert } from 'lucide-react';
import { useCallback, useMemo } from 'react';
import { unwrapLongitude } from '../../../common/sphere';
import { formatNumber } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { weatherNames } from '../../core/i18n/weatherNames';
import { ChartPopup } from '../../core/map/ChartPopup';
import { useCentreLongitude } from '../../core/map/useChartView';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import { judgedParts } from '../../weather/assessmentTexts';
import styles from './danger.module.css';
import type { RouteForecastAlert } from './routeDanger';
import { hideAlert, useShownAlert } from './useShownAlert';
import { placeAndHour, reasonsText } from './watchTexts';

const RINGS = {
  danger: { ring: '#f87171', fill: 'rgba(239,68,68,0.12)' },
  warning: { ring: '#fbbf24', fill: 'rgba(245,158,11,0.12)' },
};
const SEA = '#38bdf8';

interface Arrow {
  sizePx: number;
  fromDeg: number;
  colour: string;
  dashed?: boolean;
  label: string;
}

/** Its head is where wind or waves come from. */
function arrowHtml({ sizePx, fromDeg, colour, dashed, label }: Arrow): string {
  const dash = dashed ? ' stroke-dasharray="4 2"' : '';
  return `<div class="${styles.arrow}" style="color:${colour}">
    <svg width="${sizePx}" height="${sizePx}" viewBox="0 0 36 36" style="transform:rotate(${fromDeg}deg)" aria-hidden="true">
      <line x1="18" y1="6.5" x2="18" y2="29.5" stroke="currentColor" stroke-width="2.5" stroke-linecap="round"${dash}/>
      <path d="M18 2.2 14 9.4h8z" fill="currentColor"/>
    </svg>${label}</div>`;
}

/** The alert that was chosen from the list, on the chart. */
export function WeatherAlertLayer() {
  const alert = useShownAlert((s) => s.alert);
  return alert && <AlertOnChart alert={alert} />;
}

function AlertOnChart({ alert }: { alert: RouteForecastAlert }) {
  const language = useContentLanguage();
  const centreLng = useCentreLongitude();
  const draw = useCallback(
    (group: LayerGroup) => {
      const { lat, lng, severity, forecast } = alert;
      const { windSpeed, windDir, waveHeight, waveDir } = forecast;
      const { ring, fill } = RINGS[severity];
      const place = (html: string, size: [number, number], anchor: [number, number], above: number) => {
        const icon = divIcon({ className: '', html, iconSize: size, iconAnchor: anchor });
        const at: [number, number] = [lat, unwrapLongitude(lng, centreLng)];
        marker(at, { icon, interactive: false, zIndexOffset: above }).addTo(group);
      };
      const circle = `<div class="${styles.ring}" style="--ring:${ring};--ring-fill:${fill}"></div>`;
      place(circle, [160, 160], [80, 80], 600);
      if (windSpeed && windDir !== null) {
        const arrow = { sizePx: 36, fromDeg: windDir, colour: ring, label: `${windSpeed} kts` };
        place(arrowHtml(arrow), [60, 50], [60, 25], 700);
      }
      if (waveHeight && waveDir !== null) {
        const label = `${formatNumber(waveHeight, 1, language)}m`;
        const arrow = { sizePx: 32, fromDeg: waveDir, colour: SEA, dashed: true, label };
        place(arrowHtml(arrow), [36, 46], [-4, 23], 700);
      }
    },
    [alert, centreLng, language],
  );
  useLayerGroup(draw);
  const at = useMemo(() => ({ lat: alert.lat, lng: alert.lng }), [alert]);
  return (
    <ChartPopup at={at} above={70} title={alert.waypointName} onClose={hideAlert}>
      <AlertDetails alert={alert} />
    </ChartPopup>
  );
}

/** Pressure below which it is worth a line. */
const FAIR_HPA = 1013;

function AlertDetails({ alert }: { alert: RouteForecastAlert }) {
  const t = useText();
  const { waypointName, severity, forecast } = alert;
  const { windSpeed, windGust, waveHeight, waveDir, swellHeight, pressure } = forecast;
  const rows = [
    { label: judgedParts.wind, value: windSpeed && `${formatNumber(windSpeed)} kts` },
    { label: judgedParts.gusts, value: windGust && `${formatNumber(windGust)} kts` },
    {
      label: judgedParts.sea,
      value: waveHeight && `${formatNumber(waveHeight)} m${waveDir === null ? '' : ` @ ${waveDir}°`}`,
    },
    { label: weatherNames.swell, value: swellHeight && `${formatNumber(swellHeight)} m` },
    {
      label: judgedParts.pressure,
      value: pressure && pressure < FAIR_HPA && `${formatNumber(pressure)} hPa`,
    },
  ];
  return (
    <>
      <b>
        <TriangleAlert size={14} color={`var(--${severity === 'danger' ? 'danger' : 'warn'})`} aria-hidden />{' '}
        {waypointName}
      </b>
      <div className={styles.soft}>{placeAndHour(alert)}</div>
      <div className={styles.soft}>{reasonsText(alert, t)}</div>
      <table>
        <tbody>
          {rows.map(
            ({ label, value }) =>
              value && (
                <tr key={label[0]}>
                  <td className={styles.soft}>{t(label)}</td>
                  <td>{value}</td>
                </tr>
              ),
          )}
        </tbody>
      </table>
    </>
  );
}
