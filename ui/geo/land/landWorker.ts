import coarse from 'world-atlas/land-110m.json';
import { buildLandMask, type LandMask } from '../../../common/land/landMask';
import { type LandTopology, landRings } from '../../../common/land/landRings';
import { answerCalls } from '../../core/workerCalls';
import { type CoastColours, type CoastTile, drawCoastTile, projectShore } from './coastTile';
import { loadLandRings } from './landData';

/** One thread knows the shores: it prepares the land for tests and draws the coast. */
export type LandQuestion = 'mask' | { tile: CoastTile; colours: CoastColours };

let shores = landRings(coarse as unknown as LandTopology).map(projectShore);

/** Once the mask is ready, tiles show the fine coast too. */
async function prepareMask(): Promise<LandMask> {
  const rings = await loadLandRings();
  shores = rings.map(projectShore);
  return buildLandMask(rings);
}

function drawTile(tile: CoastTile, colours: CoastColours): ImageBitmap {
  const canvas = new OffscreenCanvas(tile.dots, tile.dots);
  const context = canvas.getContext('2d');
  if (!context) throw new Error('no room left to draw');
  drawCoastTile(context, shores, tile, colours);
  return canvas.transferToImageBitmap();
}

answerCalls(
  async (question: LandQuestion) =>
    question === 'mask' ? prepareMask() : drawTile(question.tile, question.colours),
  (answer) =>
    answer instanceof ImageBitmap
      ? [answer]
      : [answer.blocks.buffer, answer.starts.buffer, answer.inside.buffer, answer.shore.buffer],
);
