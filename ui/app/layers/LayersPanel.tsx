/*
 * Shows the switches of the chart's layers, either those of one chosen category or, during a
 * search, the hits from all categories under their headings. The switches' states come from
 * `useOverlays` and go back through `toggleOverlay` and `replaceOverlays`, while the query and the
 * chosen category are kept only in the panel. Each row first asks whether its layer is offered,
 * and then draws the switch with the layer's tools, state, details and hint.
 */
import { Switch, TextInput } from '@mantine/core';
import { Search, TriangleAlert } from 'lucide-react';
import { type KeyboardEvent, useState } from 'react';
import { withoutAccents } from '../../../common/withoutAccents';
import { type LayerSwitch, useTrue } from '../../core/feature';
import { type TextLookup, useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { Tabs } from '../../core/kit/Tabs';
import { Tooltip } from '../../core/kit/Tooltip';
import { replaceOverlays, toggleOverlay, useOverlays } from '../../core/session/overlays';
import { useChartPlace } from '../../core/session/useChartPlace';
import { viewOf } from '../Registered';
import { LAYER_CATEGORIES, type LayerCategory, switchesOn } from './layerCategories';
import { LayerState } from './layerStates';
import styles from './layers.module.css';
import { layerList } from './layerTexts';
import { OverlayPresetBar } from './OverlayPresetBar';
import { nav } from './texts';

/** The categories with only those switches whose label or tooltip contains the query. Empty categories are left out. */
function matchingCategories(query: string, t: TextLookup): LayerCategory[] {
  // An empty query is contained in each text, so it keeps all switches and merely drops the
  // categories without any.
  const normalisedQuery = withoutAccents(query.trim());
  const matches = ({ label, tooltip }: LayerSwitch) =>
    withoutAccents(`${t(label)} ${t(tooltip)}`).includes(normalisedQuery);
  // Copies each category, so the shared `LAYER_CATEGORIES` keep their full lists of switches.
  return LAYER_CATEGORIES.map((category) => ({
    ...category,
    switches: category.switches.filter(matches),
  })).filter(({ switches }) => switches.length > 0);
}

/** The up and down arrow keys move the focus between the search field and the switches. */
function onArrowKey(event: KeyboardEvent<HTMLElement>) {
  const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
  if (!step) return;
  const stops = [...event.currentTarget.querySelectorAll<HTMLElement>('[type=search], [role=switch]')];
  // There is no wrapping round: up from the first stop asks for index -1 and finds nothing. If the
  // focus is on another control, `indexOf` gives -1, so down leads to index 0, the first stop, and
  // up does nothing.
  const next = stops[stops.indexOf(event.target as HTMLElement) + step];
  if (!next) return;
  // Keeps the key from also scrolling the list. It comes after the check above, so at either end
  // the key keeps its usual effect.
  event.preventDefault();
  next.focus();
}

/** The panel "Overlays": the switches of all layers by category, a search field, and presets. */
export function LayersPanel() {
  const t = useText();
  // Read without a selector, because the rows, the counts on the tabs and the presets depend on
  // the whole set.
  const overlays = useOverlays();
  const [query, setQuery] = useState('');
  const [categoryId, setCategoryId] = useState('weather');
  const categories = matchingCategories('', t);
  // Falls back to the first category if the chosen one has no switches. It is undefined only if
  // there are no categories at all, hence the checks below.
  const chosen = categories.find(({ id }) => id === categoryId) ?? categories[0];
  // Null means that no search is going on, and an empty list that nothing was found. A query of
  // blanks counts as no search.
  const searchResults = query.trim() ? matchingCategories(query, t) : null;
  // A key that is missing from `overlays` counts as off.
  const list = (switches: readonly LayerSwitch[]) =>
    switches.map((layer) => <LayerRow key={layer.key} layer={layer} on={overlays[layer.key] === true} />);

  // The tabs disappear during a search, but `categoryId` is kept, so clearing the field leads back
  // to the same category. A tab's count is left blank instead of showing 0.
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the keys move between the controls inside
    <div className={styles.choice} onKeyDown={onArrowKey}>
      <OverlayPresetBar overlays={overlays} onOverlaysReplace={replaceOverlays}>
        <TextInput
          className={styles.search}
          type="search"
          aria-label={t(layerList.find)}
          placeholder={t(layerList.find)}
          leftSection={<Search size={16} />}
          value={query}
          onChange={(event) => setQuery(event.currentTarget.value)}
        />
      </OverlayPresetBar>
      {!searchResults && chosen && (
        <div className={styles.categories}>
          <Tabs
            level="boxes"
            label={t(nav.overlays)}
            tabs={categories.map((category) => ({
              id: category.id,
              icon: category.icon,
              label: t(category.title),
              tooltip: t(category.title),
              short: String(switchesOn(overlays, [category]) || ''),
            }))}
            selected={chosen.id}
            onSelect={setCategoryId}
          />
        </div>
      )}
      <div className={styles.list}>
        {!searchResults && chosen && list(chosen.switches)}
        {searchResults?.map(({ id, title, switches }) => (
          <section key={id} aria-label={t(title)}>
            <h3>{t(title)}</h3>
            {list(switches)}
          </section>
        ))}
        {searchResults?.length === 0 && (
          <p className={kit.soft}>{t(layerList.noneFound, { name: query.trim() })}</p>
        )}
      </div>
    </div>
  );
}

interface LayerRowProps {
  layer: LayerSwitch;
  on: boolean;
}

/** A layer's switch, if it is offered now. */
function LayerRow(row: LayerRowProps) {
  const isOffered = (row.layer.useOffered ?? useTrue)();
  return isOffered && <OfferedRow {...row} />;
}

/**
 * The row of an offered layer. It is separate from `LayerRow` so that its hooks don't follow a
 * condition. The tools stay beside the switch even while the layer is off; state, details and hint
 * appear only while it is on.
 */
function OfferedRow({ layer, on }: LayerRowProps) {
  const { key, icon: Icon, colour, label, tooltip, tools, details } = layer;
  const t = useText();
  // A hint without `hintBelowZoom` is shown at every zoom.
  const isFarOut = useChartPlace(({ zoom }) => zoom < (layer.hintBelowZoom ?? Number.POSITIVE_INFINITY));
  // With a `hintBelowZoom` of 8, the hint shows at zoom 7.5 and is gone at 8. The selector above
  // returns only this comparison, so zooming redraws the row just when the limit is crossed.
  const hint = isFarOut && layer.hint;
  // Capitalised, because JSX takes a lower-case name for an HTML element.
  const Tools = tools && viewOf(tools);
  const Details = details && viewOf(details);
  // The label's `htmlFor` and the switch's `id` are both the layer's key, so a click on the name
  // or icon toggles it too. This needs keys that are unique on the page.
  return (
    <>
      <div className={styles.layerLine}>
        <Tooltip content={t(tooltip)} delay={400}>
          <label
            htmlFor={key}
            className={styles.layer}
            data-on={on || undefined}
            style={{ borderColor: on ? colour : undefined }}
          >
            <Icon size={16} aria-hidden />
            <span className={styles.name}>{t(label)}</span>
            <span className={on ? undefined : kit.soft} aria-hidden>
              {t(on ? layerList.on : layerList.off)}
            </span>
            <Switch
              id={key}
              classNames={{ track: styles.track, thumb: styles.thumb }}
              withThumbIndicator={false}
              aria-label={t(label)}
              checked={on}
              onChange={() => toggleOverlay(key)}
            />
          </label>
        </Tooltip>
        {Tools && <Tools />}
      </div>
      {on && <LayerState switchKey={key} />}
      {on && Details && <Details />}
      {on && hint && (
        <div className={styles.hint}>
          {(layer.hintBelowZoom || layer.hintWarns) && <TriangleAlert size={16} aria-hidden />}
          <span>{t(hint)}</span>
        </div>
      )}
    </>
  );
}
