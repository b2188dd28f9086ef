/*
 * Declares two text settings as plain data: the address of a language model's API and the name of
 * the model. Both name the tab `ai` and the same section, and `order` puts the address first.
 */
import type { SettingsField } from '../../core/feature';
import type { Text } from '../../core/i18n/texts';

/**
 * Both fields refer to this one constant, so their section can't come to differ.
 */
const languageModel: Text = ['AI / LLM', 'IA / LLM'];

/** The settings fields for the language model's address and name. */
export const settings: readonly SettingsField[] = [
  {
    key: 'brivanta-llm-endpoint',
    tab: 'ai',
    section: languageModel,
    order: 1,
    type: 'url',
    label: ['API Endpoint', 'Point d’accès API'],
    placeholder: ['http://host:port/v1', 'http://host:port/v1'],
    help: [
      'OpenAI-compatible API endpoint for route analysis',
      'Endpoint API compatible OpenAI pour l’analyse de route',
    ],
  },
  {
    key: 'brivanta-llm-model',
    tab: 'ai',
    section: languageModel,
    order: 2,
    label: ['Model', 'Modèle'],
    placeholder: ['e.g. qwen3.5-9b', 'ex. qwen3.5-9b'],
    help: ['Model name served by the API', 'Nom du modèle servi par l’API'],
  },
];
