import * as v from 'valibot';
import { create } from 'zustand';
import { storedValue } from '../../core/store/storedValue';

/** The models that can be compared, by the forecast service's ids. The colour stands for the model everywhere. */
export const COMPARISON_MODELS = [
  { id: 'gfs_seamless', name: 'GFS', colour: '#60a5fa' },
  { id: 'ecmwf_ifs025', name: 'ECMWF IFS', colour: '#f59e0b' },
  { id: 'icon_seamless', name: 'ICON', colour: '#34d399' },
  { id: 'meteofrance_seamless', name: 'Météo-France', colour: '#f472b6' },
  { id: 'gem_seamless', name: 'GEM', colour: '#a78bfa' },
  { id: 'ukmo_seamless', name: 'UKMO', colour: '#fb923c' },
] as const;

export const DEFAULT_COMPARISON_MODELS: readonly string[] = ['gfs_seamless', 'ecmwf_ifs025', 'icon_seamless'];

export const comparedModel = (id: string | null) => COMPARISON_MODELS.find((model) => model.id === id);

/** The service refuses a request that names a model which it doesn't know. */
const KnownModels = v.pipe(
  v.array(v.string()),
  v.transform((ids): readonly string[] => ids.filter((id) => comparedModel(id))),
);

const saved = storedValue('brivanta-comparison-models', KnownModels, DEFAULT_COMPARISON_MODELS);

/** The models that the sailor compares, in the panel and over the chart. */
export const useComparedModels = create<{ selected: readonly string[] }>()(() => ({
  selected: saved.read(),
}));

export function toggleComparedModel(id: string) {
  const { selected } = useComparedModels.getState();
  const next = selected.includes(id) ? selected.filter((other) => other !== id) : [...selected, id];
  useComparedModels.setState({ selected: next });
  saved.write(next);
}
