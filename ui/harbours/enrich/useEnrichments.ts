import * as v from 'valibot';
import { create } from 'zustand';
import { cachedValue } from '../../core/store/storedValue';
import { WebImage } from './webSearch';

const savedTexts = cachedValue('brivanta-poi-augmentations', v.record(v.string(), v.string()), {});
const savedImages = cachedValue('brivanta-poi-web-images', v.record(v.string(), v.array(WebImage)), {});

/** What a language model wrote of places, and their pictures from the web, by the places' ids. */
export const useEnrichments = create(() => ({
  augmentations: savedTexts.read(),
  webImages: savedImages.read(),
}));

const without = <T>(id: string, { [id]: _, ...others }: Readonly<Record<string, T>>) => others;

/** An empty text removes it. */
export function setAugmentation(id: string, text: string) {
  const others = without(id, useEnrichments.getState().augmentations);
  const augmentations = text ? { ...others, [id]: text } : others;
  useEnrichments.setState({ augmentations });
  savedTexts.write(augmentations);
}

/** An empty list removes them. */
export function setPoiWebImages(id: string, images: readonly WebImage[]) {
  const others = without(id, useEnrichments.getState().webImages);
  const webImages = images.length > 0 ? { ...others, [id]: [...images] } : others;
  useEnrichments.setState({ webImages });
  savedImages.write(webImages);
}
