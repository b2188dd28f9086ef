import coarse from 'world-atlas/land-110m.json';
import { type CoastColours, type CoastTile, drawCoastTile, projectShore } from './coastTile';
import { loadLandRings } from './landData';
import { buildLandMask, type LandMask } from './landMask';
import { type LandTopology, landRings } from './landRings';

export type LandQuestion = { ask: 'mask' } | { ask: 'tile'; tile: CoastTile; colours: CoastColours };

export interface LandAnswer {
  id: number;
  answer?: LandMask | ImageBitmap;
  failure?: string;
}

let shores = landRings(coarse as unknown as LandTopology).map(projectShore);

/** The land for tests. From then on tiles show the fine coast, too. */
async function prepareMask(): Promise<LandMask> {
  const rings = await loadLandRings();
  shores = rings.map(projectShore);
  return buildLandMask(rings);
}

function drawTile(tile: CoastTile, colours: CoastColours): ImageBitmap {
  const canvas = new OffscreenCanvas(tile.dots, tile.dots);
  const context = canvas.getContext('2d');
  if (!context) throw new Error('This computer has no room left to draw the coast');
  drawCoastTile(context, shores, tile, colours);
  return canvas.transferToImageBitmap();
}

function send(message: LandAnswer, transfer: Transferable[] = []) {
  postMessage(message, { transfer });
}

addEventListener('message', async ({ data }: MessageEvent<{ id: number; question: LandQuestion }>) => {
  const { id, question } = data;
  try {
    if (question.ask === 'tile') {
      const answer = drawTile(question.tile, question.colours);
      send({ id, answer }, [answer]);
    } else {
      const answer = await prepareMask();
      const { blocks, starts, inside, shore } = answer;
      send({ id, answer }, [blocks.buffer, starts.buffer, inside.buffer, shore.buffer]);
    }
  } catch (error) {
    send({ id, failure: String(error) });
  }
});
