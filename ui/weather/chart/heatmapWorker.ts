import { type HeatmapRequest, renderHeatmap } from './heatmap';

/** Worker that renders heatmaps, so that the page stays responsive meanwhile. */
addEventListener('message', ({ data }: MessageEvent<HeatmapRequest>) => {
  const bytes = renderHeatmap(data);
  postMessage(bytes, { transfer: [bytes.buffer] });
});
