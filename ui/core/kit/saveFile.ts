import { desktopBridge } from '../net/desktopBridge';
import { reportProblem, useProblems } from '../store/problems';
import { files } from './texts';

/** How long the page shows where a file was saved. */
const SHOWN_MS = 60_000;

/** Browsers replace these in a file's name. Replaced here, the name that the user is told is that of the file. */
const NOT_IN_NAMES = /["*/:<>?\\|~]/g;

/** Saves a file as a download, and tells the user where it is. Returns false if that failed; the user has then been told. */
export async function saveFile(wantedName: string, mediaType: string, content: BlobPart): Promise<boolean> {
  const fileName = wantedName.replace(NOT_IN_NAMES, '_');
  const address = URL.createObjectURL(new Blob([content], { type: mediaType }));
  const link = document.createElement('a');
  link.href = address;
  link.download = fileName;
  const ended = whenDownloaded(address);
  link.click();
  URL.revokeObjectURL(address);
  const { isSaved, file } = await ended;
  if (!isSaved) reportProblem({ id: 'download', text: files.notSaved, values: { name: fileName } });
  else {
    const text = file ? files.savedIn : files.savedByBrowser;
    const notice = { id: 'download', signal: 'good', text, values: file ?? { name: fileName } } as const;
    reportProblem(notice);
    setTimeout(() => {
      if (useProblems.getState().problems.includes(notice)) useProblems.getState().putAway(notice.id);
    }, SHOWN_MS);
  }
  return isSaved;
}

/** Resolves with the result of the download. A plain browser shows that only to the user, so there it counts as saved. */
function whenDownloaded(
  address: string,
): Promise<{ isSaved: boolean; file?: { name: string; folder: string } | undefined }> {
  const bridge = desktopBridge();
  if (!bridge) return Promise.resolve({ isSaved: true });
  return new Promise((resolve) => {
    const stop = bridge.onDownloadEnd((end) => {
      if (end.address !== address) return;
      stop();
      resolve(end);
    });
  });
}
