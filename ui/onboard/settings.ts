/*
 * Declares the onboard settings as plain data: each entry names its tab, section, position and
 * storage-like key, together with texts in two languages. The boat's own figures go under the tab
 * 'general', the server addresses under 'boat'. No entry checks or converts a value, so units and
 * formats are stated here only for the reader of the form.
 */
import type { SettingsField } from '../core/feature';
import type { Text } from '../core/i18n/texts';

/**
 * In each pair English comes first and French second, as in the labels below; swapping them would
 * show the wrong language. Both engine fields use this constant, so their section title can't
 * differ.
 */
const engine: Text = ['Engine & Fuel', 'Moteur & Carburant'];
const signalK: Text = ['Signal K (Boat Instruments)', 'Signal K (Instruments du bord)'];
/**
 * Its field has order 2 although it is alone in its section, because the numbers run on from
 * Signal K's 1 within the tab 'boat'.
 */
const pypilot: Text = ['PyPilot (Open-Source Autopilot)', 'PyPilot (Pilote Automatique Open-Source)'];

/** Settings of the boat: engine, draft, and the addresses of its instruments and autopilot. */
export const settings: readonly SettingsField[] = [
  {
    key: 'brivanta-fuel-lph',
    tab: 'general',
    section: engine,
    order: 1,
    unit: 'L/h',
    label: ['Fuel consumption (L/h)', 'Consommation (L/h)'],
    placeholder: ['e.g. 4.5', 'ex. 4,5'],
  },
  {
    key: 'brivanta-keel-depth',
    tab: 'general',
    section: engine,
    order: 2,
    unit: 'm',
    label: ['Keel depth (m)', 'Tirant d’eau (m)'],
    placeholder: ['e.g. 1.8', 'ex. 1,8'],
    help: [
      'Draft of your boat in meters — used for depth alarm on instruments',
      'Tirant d’eau du bateau en mètres — utilisé pour l’alarme de profondeur sur les instruments',
    ],
  },
  {
    key: 'brivanta-signalk-endpoint',
    tab: 'boat',
    section: signalK,
    order: 1,
    label: ['Signal K Server', 'Serveur Signal K'],
    placeholder: ['http://10.10.10.1:3000', 'http://10.10.10.1:3000'],
    help: [
      'Optional — connect to onboard Signal K server for live instrument data (GPS, wind, depth, batteries)',
      'Optionnel — connexion au serveur Signal K du bord pour les données instruments en temps réel (GPS, vent, sonde, batteries)',
    ],
  },
  {
    key: 'brivanta-pypilot-endpoint',
    tab: 'boat',
    section: pypilot,
    order: 2,
    label: ['PyPilot Server', 'Serveur PyPilot'],
    placeholder: ['10.10.10.1:23322', '10.10.10.1:23322'],
    help: [
      'Optional — connect to pypilot for autopilot control, PID tuning, compass calibration and servo monitoring',
      'Optionnel — connexion à pypilot pour le contrôle du pilote automatique, réglage PID, calibration compas et monitoring servo',
    ],
  },
];
