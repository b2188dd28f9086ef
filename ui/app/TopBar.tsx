/*
 * Lays out the window's top bar from small selectors, each a fieldset of buttons whose
 * `aria-pressed` marks the current choice. Month and map style are controlled by the parent: a
 * press only calls the callback, and the mark moves when the new value arrives as a prop. The
 * language instead comes from its own hook. The badge for the local language model appears only
 * where a desktop bridge exists, within a boundary of its own, so that its failure leaves the rest
 * of the bar usable.
 */
import { Map as MapIcon } from 'lucide-react';
import type { ReactNode } from 'react';
import { SUPPORTED_LANGUAGES, useLanguage } from '../core/i18n/language';
import { MONTHS, MONTHS_ABBR } from '../core/i18n/months';
import { useText } from '../core/i18n/texts';
import { Boundary, ButtonFailed } from '../core/kit/Boundary';
import { lazyView } from '../core/kit/lazyView';
import { Tooltip } from '../core/kit/Tooltip';
import { MAP_STYLES, type MapStyle } from '../core/map/baseMaps';
import { ApiUsageMeter } from '../core/net/ApiUsageMeter';
import { desktopBridge } from '../core/net/desktopBridge';
import { monthAt } from '../core/session/useMonth';
import { SETTINGS_STORAGE_KEYS, useSetting } from '../core/settings/settings';
import { APP_VERSION } from './appVersion';
import styles from './shell.module.css';
import { mapStyles, nav } from './texts';

const LocalLlmStatusBadge = lazyView(
  async () => (await import('../core/net/LocalLlmStatusBadge')).LocalLlmStatusBadge,
);

interface TopBarProps {
  /**
   * Counts from 1 for January to 12 for December, unlike the months of a JavaScript `Date`.
   */
  month: number;
  onMonthChange: (month: number) => void;
  mapStyle: MapStyle;
  onMapStyleChange: (style: MapStyle) => void;
  /**
   * Further tools, placed before the usage meter.
   */
  actions?: ReactNode;
}

/** The bar at the window's top: name, month and base map at the left, tools and language at the right. */
export function TopBar(props: TopBarProps) {
  return (
    <header className={styles.topBar} data-tour="tour-nav-bar">
      <div className={styles.choices}>
        <Identity />
        <MonthSelector month={props.month} onChange={props.onMonthChange} />
        <MapStyleSelector style={props.mapStyle} onChange={props.onMapStyleChange} />
      </div>
      <div className={styles.tools}>
        {props.actions}
        <ApiUsageMeter />
        {desktopBridge() && (
          <Boundary failed={ButtonFailed}>
            <LocalLlmStatusBadge />
          </Boundary>
        )}
        <LanguageSwitcher />
      </div>
    </header>
  );
}

function Identity() {
  return (
    <div className={styles.identity}>
      <svg viewBox="0 0 20 22" width="18" height="20" aria-hidden="true">
        <path d="M10 0 20 22 10 17 0 22z" fill="#ffb02e" />
      </svg>
      <div>
        <h1>Brivanta</h1>
        <Tooltip content={`Build v${APP_VERSION}`}>
          <small>v{APP_VERSION}</small>
        </Tooltip>
      </div>
    </div>
  );
}

/**
 * The buttons show abbreviated month names, while `aria-label` gives screen readers the full ones.
 */
function MonthSelector({ month, onChange }: { month: number; onChange: (month: number) => void }) {
  const t = useText();
  // Read anew at each render, without a timer: in a window left open, the mark moves to a new
  // month at the next render.
  const current = monthAt(Date.now());
  return (
    <fieldset className={styles.choice} aria-label={t(nav.month)} data-tour="tour-month-selector">
      <span className={styles.choiceName}>{t(nav.month)}</span>
      {MONTHS_ABBR.map((name, index) => {
        const number = index + 1;
        // Marks today's month only while another one is selected, as a hint for the way back. In
        // June with July selected, June is marked; with June selected, `aria-pressed` alone shows
        // it.
        const isCurrent = number === current && number !== month;
        return (
          <Tooltip key={number} content={isCurrent ? t(nav.currentMonth) : undefined}>
            <button
              type="button"
              aria-label={t(MONTHS[index] ?? name)}
              aria-pressed={number === month}
              data-current={isCurrent || undefined}
              onClick={() => onChange(number)}
            >
              {t(name)}
            </button>
          </Tooltip>
        );
      })}
    </fieldset>
  );
}

function MapStyleSelector({ style, onChange }: { style: MapStyle; onChange: (style: MapStyle) => void }) {
  const t = useText();
  const hasShomKey = useSetting(SETTINGS_STORAGE_KEYS.shomApiKey) !== '';
  return (
    <fieldset className={styles.choice} aria-label={t(nav.baseMap)}>
      <MapIcon size={16} aria-hidden />
      {MAP_STYLES.map((id) => {
        // Only the 'shom' style depends on a key. Its button gets `aria-disabled` instead of
        // `disabled`, so that it can still be focused and its tooltip can explain what is missing.
        // The browser therefore still sends clicks, and the check in `onClick` is what stops them.
        const available = id !== 'shom' || hasShomKey;
        return (
          <Tooltip key={id} content={available ? undefined : t(nav.shomNoKey)}>
            <button
              type="button"
              aria-pressed={id === style}
              aria-disabled={!available}
              onClick={() => available && onChange(id)}
            >
              {t(mapStyles[id])}
            </button>
          </Tooltip>
        );
      })}
    </fieldset>
  );
}

export function LanguageSwitcher() {
  const t = useText();
  // The language is compared by its beginning below, so a code such as "en" also matches a
  // regional tag like "en-GB".
  const { language, choose } = useLanguage();
  return (
    <fieldset className={styles.languages} aria-label={t(nav.language)}>
      {SUPPORTED_LANGUAGES.map(({ code, label, name }) => (
        <button
          key={code}
          type="button"
          lang={code}
          aria-label={name}
          aria-pressed={language.startsWith(code)}
          onClick={() => choose(code)}
        >
          {label}
        </button>
      ))}
    </fieldset>
  );
}
