import type { SettingsField } from '../core/feature';
import type { Text } from '../core/i18n/texts';

const overpass: Text = ['Ports & Harbours (Overpass)', 'Ports & Mouillages (Overpass)'];

const exa: Text = ['Exa web search', 'Recherche web Exa'];
const searxng: Text = ['SearXNG web search', 'Recherche web SearXNG'];

/** Settings of the services that this feature uses: Overpass for OpenStreetMap's harbours, Exa and SearXNG for web search. */
export const settings: readonly SettingsField[] = [
  {
    key: 'brivanta-exa-api-key',
    tab: 'ai',
    section: exa,
    order: 10,
    label: ['Exa API Key', 'Clé API Exa'],
    placeholder: ['Your Exa API key', 'Votre clé API Exa'],
    help: [
      'Web search with images, for what the language model adds about a place. Each search costs money. Without a key, SearXNG is used.',
      'Recherche web avec images, pour ce que le modèle de langage ajoute sur un lieu. Chaque recherche est payante. Sans clé, SearXNG est utilisé.',
    ],
  },
  {
    key: 'brivanta-searxng-endpoint',
    tab: 'ai',
    section: searxng,
    order: 11,
    type: 'url',
    label: ['SearXNG Instance URL', 'URL instance SearXNG'],
    placeholder: ['https://…', 'https://…'],
    help: [
      'Free metasearch engine, no API key. Gives the language model web sources for what it adds about a place.',
      'Métamoteur libre, sans clé API. Donne des sources à ce que le modèle de langage ajoute sur un lieu.',
    ],
  },
  {
    key: 'brivanta-overpass-endpoint',
    tab: 'apis',
    section: overpass,
    order: 1,
    type: 'url',
    label: ['Overpass API endpoint', 'Endpoint API Overpass'],
    placeholder: ['https://…/api/interpreter', 'https://…/api/interpreter'],
    help: [
      'Overpass API for port data. If it fails, public servers are used.',
      'API Overpass pour les ports. En cas d’échec, les serveurs publics sont utilisés.',
    ],
  },
];
