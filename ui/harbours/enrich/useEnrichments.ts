import * as v from 'valibot';
import { create } from 'zustand';
import { withoutKey } from '../../../common/withoutKey';
import { cachedValue } from '../../core/store/storedValue';
import { WebImage } from './webSearch';

const savedTexts = cachedValue('brivanta-poi-augmentations', v.record(v.string(), v.string()), {});
const savedImages = cachedValue('brivanta-poi-web-images', v.record(v.string(), v.array(WebImage)), {});

/** Store of what was found about places: the language model's texts and pictures from the web, by the places' ids. */
export const useEnrichments = create(() => ({
  augmentations: savedTexts.read(),
  webImages: savedImages.read(),
}));

/** Saves the text about a place. An empty one removes it. */
export function setAugmentation(id: string, text: string) {
  const others = withoutKey(useEnrichments.getState().augmentations, id);
  const augmentations = text ? { ...others, [id]: text } : others;
  useEnrichments.setState({ augmentations });
  savedTexts.write(augmentations);
}

/** Saves the pictures of a place. An empty list removes them. */
export function setPoiWebImages(id: string, images: readonly WebImage[]) {
  const others = withoutKey(useEnrichments.getState().webImages, id);
  const webImages = images.length > 0 ? { ...others, [id]: [...images] } : others;
  useEnrichments.setState({ webImages });
  savedImages.write(webImages);
}
