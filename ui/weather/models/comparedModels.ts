import * as v from 'valibot';
import { create } from 'zustand';
import { storedValue } from '../../core/store/storedValue';

/** Weather models to compare, with the forecast service's ids and their colour in all diagrams. */
export const COMPARISON_MODELS = [
  { id: 'gfs_seamless', name: 'GFS', colour: '#60a5fa' },
  { id: 'ecmwf_ifs025', name: 'ECMWF IFS', colour: '#f59e0b' },
  { id: 'icon_seamless', name: 'ICON', colour: '#34d399' },
  { id: 'meteofrance_seamless', name: 'Météo-France', colour: '#f472b6' },
  { id: 'gem_seamless', name: 'GEM', colour: '#a78bfa' },
  { id: 'ukmo_seamless', name: 'UKMO', colour: '#fb923c' },
] as const;

export const DEFAULT_COMPARISON_MODELS: readonly string[] = ['gfs_seamless', 'ecmwf_ifs025', 'icon_seamless'];

/** The model with an id; undefined if it isn't in the list. */
export const comparedModel = (id: string | null) => COMPARISON_MODELS.find((model) => model.id === id);

/** Drops ids that are no longer in the list, since the service rejects requests with an unknown model. */
const KnownModels = v.pipe(
  v.array(v.string()),
  v.transform((ids): readonly string[] => ids.filter((id) => comparedModel(id))),
);

const storedModels = storedValue('brivanta-comparison-models', KnownModels, DEFAULT_COMPARISON_MODELS);

/** The models that the sailor has chosen, for the panel and the layer. */
export const useComparedModels = create<{ selected: readonly string[] }>()(() => ({
  selected: storedModels.read(),
}));

export function toggleComparedModel(id: string) {
  const { selected } = useComparedModels.getState();
  const next = selected.includes(id) ? selected.filter((selectedId) => selectedId !== id) : [...selected, id];
  useComparedModels.setState({ selected: next });
  storedModels.write(next);
}
