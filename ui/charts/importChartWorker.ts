import initSqlJs from 'sql.js';
import engine from 'sql.js/dist/sql-wasm-browser.wasm?url';
import { duringImport, type MbtilesChartRecord } from './chartDatabase';
import { copyChart, type MbtilesImportProgress } from './copyChart';

/** Sent by the import worker: its progress, and then either the chart or the error. */
export type ImportMessage =
  | { progress: MbtilesImportProgress }
  | { chart: MbtilesChartRecord }
  | { failure: { name: string; message: string } };

const post = (message: ImportMessage) => postMessage(message);

/** Errors of files on a cloud disk or in a protected folder. Reading these as a stream can succeed. */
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
      copyChart(sql, { name: file.name, bytes }, Date.now(), (progress) => post({ progress })),
    );
    post({ chart });
  } catch (error) {
    const { name, message } = error instanceof Error ? error : new Error(String(error));
    post({ failure: { name, message } });
  }
});
