import { type HeatmapRequest, renderHeatmap } from './heatmap';

addEventListener('message', ({ data }: MessageEvent<HeatmapRequest>) => {
  const bytes = renderHeatmap(data);
  postMessage(bytes, { transfer: [bytes.buffer] });
});
