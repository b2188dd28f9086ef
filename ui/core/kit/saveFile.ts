import { desktopBridge } from '../net/desktopBridge';
import { reportProblem, useProblems } from '../store/problems';
import { files } from './texts';

/** Offers a text to the sailor as a download. False when it wasn't saved; the sailor has then been told. */
export async function saveFile(fileName: string, mediaType: string, text: string): Promise<boolean> {
  const address = URL.createObjectURL(new Blob([text], { type: mediaType }));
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

/** A plain browser tells no page how a download has ended, and shows it by itself. */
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
