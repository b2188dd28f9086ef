import type { SettingsField } from '../core/feature';
import type { Text } from '../core/i18n/texts';

const overpass: Text = ['Ports & Harbours (Overpass)', 'Ports & Mouillages (Overpass)'];

/** Where the harbours of OpenStreetMap are asked for. */
export const settings: readonly SettingsField[] = [
  {
    key: 'brivanta-overpass-endpoint',
    tab: 'apis',
    section: overpass,
    order: 1,
    type: 'url',
    label: ['Overpass API endpoint', 'Endpoint API Overpass'],
    placeholder: ['https://…/api/interpreter', 'https://…/api/interpreter'],
    help: [
      'Overpass API for port data. When it fails, the public ones are asked.',
      "API Overpass pour les ports. En cas d'échec, les serveurs publics sont interrogés.",
    ],
  },
];
