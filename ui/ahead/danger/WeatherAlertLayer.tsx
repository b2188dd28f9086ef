import { divIcon, type LayerGroup, marker } from 'leaflet';
import { TriangleAlert } from 'lucide-react';
import { useCallback, useMemo } from 'react';
import { unwrapLongitude } from '../../../common/sphere';
import { formatNumber, formatWithUnit } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { weatherNames } from '../../core/i18n/weatherNames';
import kit from '../../core/kit/kit.module.css';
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

/** An arrow that flies with the wind or runs with the waves, with a label below. */
function arrowHtml({ sizePx, fromDeg, colour, dashed, label }: Arrow): string {
  const dash = dashed ? ' stroke-dasharray="4 2"' : '';
  return `<div class="${styles.arrow}" style="color:${colour}">
    <svg width="${sizePx}" height="${sizePx}" viewBox="0 0 36 36" style="transform:rotate(${fromDeg + 180}deg)" aria-hidden="true">
      <line x1="18" y1="6.5" x2="18" y2="29.5" stroke="currentColor" stroke-width="2.5" stroke-linecap="round"${dash}/>
      <path d="M18 2.2 14 9.4h8z" fill="currentColor"/>
    </svg>${label}</div>`;
}

/** Draws the alert chosen from the list: a ring, arrows for wind and waves, and a popup. */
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
      const position: [number, number] = [lat, unwrapLongitude(lng, centreLng)];
      const addIcon = (
        html: string,
        iconSize: [number, number],
        iconAnchor: [number, number],
        zIndexOffset: number,
      ) => {
        const icon = divIcon({ className: '', html, iconSize, iconAnchor });
        marker(position, { icon, interactive: false, zIndexOffset }).addTo(group);
      };
      const circle = `<div class="${styles.ring}" style="--ring:${ring};--ring-fill:${fill}"></div>`;
      addIcon(circle, [160, 160], [80, 80], 600);
      if (windSpeed && windDir !== null) {
        const arrow = { sizePx: 36, fromDeg: windDir, colour: ring, label: `${windSpeed} kts` };
        addIcon(arrowHtml(arrow), [60, 50], [60, 25], 700);
      }
      if (waveHeight && waveDir !== null) {
        const label = formatWithUnit(waveHeight, 'm', 1, language);
        const arrow = { sizePx: 32, fromDeg: waveDir, colour: SEA, dashed: true, label };
        addIcon(arrowHtml(arrow), [36, 46], [-4, 23], 700);
      }
    },
    [alert, centreLng, language],
  );
  useLayerGroup(draw);
  const place = useMemo(() => ({ lat: alert.lat, lng: alert.lng }), [alert]);
  return (
    <ChartPopup position={place} markHalfHeightPx={70} title={alert.waypointName} onClose={hideAlert}>
      <AlertDetails alert={alert} />
    </ChartPopup>
  );
}

/** Popups show only pressures below this one. */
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
      <div className={kit.note}>{placeAndHour(alert)}</div>
      <div className={kit.note}>{reasonsText(alert, t)}</div>
      <table>
        <tbody>
          {rows.map(
            ({ label, value }) =>
              value && (
                <tr key={label[0]}>
                  <td className={kit.note}>{t(label)}</td>
                  <td>{value}</td>
                </tr>
              ),
          )}
        </tbody>
      </table>
    </>
  );
}
