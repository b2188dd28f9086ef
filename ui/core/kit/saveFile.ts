import { desktopBridge } from '../net/desktopBridge';
import { reportProblem, useProblems } from '../store/problems';
import { files } from './texts';

/** Saves a file as a download. Returns false if that failed; the user has then been notified. */
export async function saveFile(fileName: string, mediaType: string, content: BlobPart): Promise<boolean> {
  const address = URL.createObjectURL(new Blob([content], { type: mediaType }));
  const link = document.createElement('a');
  link.href = address;
  link.download = fileName;
  const ended = whenDownloaded(address);
  link.click();
  URL.revokeObjectURL(address);
  const isSaved = await ended;
  if (isSaved) useProblems.getState().putAway('download');
  else reportProblem({ id: 'download', text: files.notSaved, values: { name: fileName } });
  return isSaved;
}

/** Resolves with whether the download was saved. Always true in a browser, which shows its result only to the user. */
function whenDownloaded(address: string): Promise<boolean> {
  const bridge = desktopBridge();
  if (!bridge) return Promise.resolve(true);
  return new Promise((resolve) => {
    const stop = bridge.onDownloadEnd((end) => {
      if (end.address !== address) return;
      stop();
      resolve(end.isSaved);
    });
  });
}
