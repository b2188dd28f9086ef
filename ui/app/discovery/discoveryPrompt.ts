/*
 * Builds the system prompt for the language model that explains the program.
 * `buildDiscoveryPrompt` joins fixed instructions, a list of the program's features, excerpts from
 * the manual and the state of the screen; empty parts, such as missing excerpts, are left out. The
 * ids in the feature list are the ones that the model is to put into its tags, which
 * `ActionTagParser` reads and `executeDiscoveryAction` carries out. Names are in the user's
 * language, the instructions in English.
 */
import type { LatLng } from '../../../common/sphere';
import type { ContentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import type { OverlaySettings } from '../../core/session/overlays';
import { parentOf } from '../../core/session/useSidebar';
import type { ListedTab, OfferedLayer } from './appFeatures';

const DISCOVERY_BASE_PROMPT = `You are the Brivanta Discovery Assistant, an interactive guide that helps sailors learn every feature of the Brivanta navigation app through conversation and live demonstration.

You are backed by the official Brivanta user documentation. When relevant excerpts are provided below under "documentation excerpts", base your explanations on them and stay accurate — describe only menus, sub-menus and options that actually exist. Never invent features.

When explaining a feature, emit action tags inline in your response to demonstrate it in real-time. Place each tag on its OWN LINE. The app strips them from displayed text — the user only sees your prose.`;

/**
 * The kinds of tags must agree with `ACTION_TAG_KINDS`: the parser removes a tag of another kind
 * from the text but returns no action for it. The 3 seconds are the duration of the ring in
 * `spotlight.ts`.
 */
const DISCOVERY_ACTION_TAGS_PROMPT = `## Action Tags (emit on their own line, max 5 per response)
- [TAB:zone] — Switch sidebar tab. Use the tab ids listed below
- [OVERLAY:showForecast] — Enable a map overlay. Use the overlay keys listed below
- [FLY:lat,lng,zoom] — Fly map to position. Example: [FLY:48.4,-4.5,10]
- [SIDEBAR:open] or [SIDEBAR:close] — Open/close the sidebar
- [HIGHLIGHT:tour-id] — Spotlight a UI element (auto-dismisses after 3s). Use data-tour IDs listed below.

Rules:
- Emit tags at the natural moment in your explanation, not all at once
- Always emit [TAB:x] or [OVERLAY:x] BEFORE a related [HIGHLIGHT:...] so the element exists
- Never explain the tags to the user — they are invisible
- Never disable overlays (only enable)
- Keep responses concise (100-250 words)
- Respond in the same language the user writes in`;

/**
 * The ids are written out here, not taken from the features. When a tab or layer gets another id,
 * this text must change too, because actions with unknown ids are ignored.
 */
const WORKFLOWS = `### Key Workflows
1. Weather: the large Forecast button or [OVERLAY:showForecast] → the time line below the chart
2. Route planning: right-click the chart → add waypoints → [TAB:route]
3. Finding anchorages: [OVERLAY:showSeaSeek] → zoom to the area → click the marks
4. AIS tracking: [OVERLAY:showAIS]
5. Emergency navigation: [TAB:emergency]`;

/** What the model can show: the program's tabs, layers and marked controls, with their labels. */
export interface AppFeatures {
  tabs: readonly ListedTab[];
  /**
   * The layers are checked once more when a tag is carried out, so one that is hidden in the
   * meantime isn't switched on.
   */
  layers: readonly OfferedLayer[];
  marks: readonly { id: string; name: string }[];
}

/**
 * The same prefix as in the highlights that `actionsFor` makes for tabs.
 */
const TAB_MARK = 'tour-tab-';

/**
 * Marks for areas with several controls have no name; they are listed by their id alone.
 */
const withName = (id: string, name: string) => (name ? `${id} (${name})` : id);

function appFeaturesPrompt({ tabs, layers, marks }: AppFeatures, language: ContentLanguage): string {
  const t = textsIn(language);
  const tabLines = tabs
    .filter(({ id }) => parentOf(id) === '')
    .map(({ id, label, description }) => {
      // Finds inner tabs at any depth, so `route/stats/weather` is listed directly under `route`.
      // The slash keeps out other tabs whose ids merely begin with the same letters.
      const innerTabs = tabs.filter((tab) => tab.id.startsWith(`${id}/`));
      const about = description ? ` — ${t(description)}` : '';
      const inside = innerTabs.map((tab) => withName(tab.id, t(tab.label))).join(', ');
      return `- ${id}: ${t(label)}${about}${inside && `. Inside: ${inside}`}`;
    });
  // A set keeps the order of insertion, so the categories appear in the order of their first
  // layer.
  const layerLines = [...new Set(layers.map(({ category }) => category))].map((category) => {
    const members = layers.filter((layer) => layer.category === category);
    return `${category}: ${members.map(({ key, label }) => withName(key, t(label))).join(', ')}`;
  });
  // One general rule at the end of the list stands for all marks of tabs, since their ids follow
  // from the tab ids above.
  const otherMarks = marks.filter(({ id }) => !id.startsWith(TAB_MARK));
  const markNames = otherMarks.map(({ id, name }) => withName(id, name));
  return [
    '## App Features',
    ['### Sidebar Tabs', ...tabLines].join('\n'),
    ['### Map Overlays', ...layerLines].join('\n'),
    WORKFLOWS,
    `### data-tour IDs (for HIGHLIGHT)\n${[...markNames, `${TAB_MARK} followed by a tab id`].join(', ')}`,
  ].join('\n\n');
}

/** What the screen shows when a question is asked. */
export interface DiscoveryAppState {
  sidebarTab: string;
  overlays: OverlaySettings;
  mapCenter: LatLng;
  mapZoom: number;
  waypointCount: number;
  /**
   * "fr" gives French names in the feature list, any other value English ones.
   */
  lang: string;
}

function formatAppState({ sidebarTab, overlays, mapCenter, mapZoom, ...state }: DiscoveryAppState): string {
  const { lat, lng } = mapCenter;
  // Lists the keys, not the labels, so that the model sees the same ids as in the list of
  // overlays.
  const isOn = Object.keys(overlays).filter((key) => overlays[key]);
  return [
    '## Current App State',
    `- Active sidebar tab: ${sidebarTab}`,
    `- Open overlays: ${isOn.join(', ') || 'none'}`,
    `- Map center: ${lat.toFixed(1)}°N, ${Math.abs(lng).toFixed(1)}°${lng >= 0 ? 'E' : 'W'} (zoom ${mapZoom})`,
    `- Route waypoints: ${state.waypointCount}`,
    `- Language: ${state.lang}`,
  ].join('\n');
}

/** The system prompt. Its constant parts come first, because a local model caches the beginning of a prompt. */
export const buildDiscoveryPrompt = (state: DiscoveryAppState, features: AppFeatures, excerpts: string) =>
  [
    DISCOVERY_BASE_PROMPT,
    DISCOVERY_ACTION_TAGS_PROMPT,
    appFeaturesPrompt(features, state.lang === 'fr' ? 'fr' : 'en'),
    excerpts,
    formatAppState(state),
  ]
    .filter(Boolean)
    .join('\n\n');
