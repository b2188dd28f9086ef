import initSqlJs from 'sql.js';
import engine from 'sql.js/dist/sql-wasm-browser.wasm?url';
import { duringImport, type MbtilesChartRecord } from './chartDatabase';
import { copyChart, type MbtilesImportProgress } from './copyChart';

export type ImportNews =
  | { progress: MbtilesImportProgress }
  | { chart: MbtilesChartRecord }
  /** The name of the error tells the cause. */
  | { failure: { name: string; message: string } };

const tell = (news: ImportNews) => postMessage(news);

/** What a file on a cloud disk or in a protected folder answers at the first try. */
const UNREADABLE = /permission|not.*read|NotFound/i;

async function readFileBuffer(file: File): Promise<Uint8Array> {
  try {
    return new Uint8Array(await file.arrayBuffer());
  } catch (error) {
    if (!UNREADABLE.test(String(error))) throw error;
    return new Uint8Array(await new Response(file.stream()).arrayBuffer());
  }
}

addEventListener('message', async ({ data: file }: MessageEvent<File>) => {
  try {
    const bytes = await readFileBuffer(file);
    const sql = await initSqlJs({ locateFile: () => engine });
    const chart = await duringImport(() =>
      copyChart(sql, { name: file.name, bytes }, Date.now(), (progress) => tell({ progress })),
    );
    tell({ chart });
  } catch (error) {
    const { name, message } = error instanceof Error ? error : new Error(String(error));
    tell({ failure: { name, message } });
  }
});
