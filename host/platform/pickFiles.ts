import { sep } from 'node:path';
import type { Session } from './devTools';

/**
 * Page script that opens a folder dialog and returns a file in the chosen folder. The page can't read its path; `pickFolder`
 * asks the browser for it.
 */
const CHOOSE_FOLDER = `new Promise((resolve) => {
  const input = Object.assign(document.createElement('input'), { type: 'file', webkitdirectory: true });
  input.onchange = () => resolve(input.files[0]);
  input.oncancel = () => resolve(undefined);
  input.click();
})`;

/** Lets the sailor choose a folder. Returns its path, or null when they cancel or the folder holds no files. */
export async function pickFolder(page: Session): Promise<string | null> {
  const { result } = await page.send('Runtime.evaluate', {
    expression: CHOOSE_FOLDER,
    userGesture: true,
    awaitPromise: true,
  });
  const { objectId } = result;
  if (!objectId) return null;
  const { path } = await page.send('DOM.getFileInfo', { objectId });
  const relativePath = await page.send('Runtime.callFunctionOn', {
    objectId,
    functionDeclaration: 'function () { return this.webkitRelativePath; }',
    returnByValue: true,
  });
  // The relative path begins with the name of the chosen folder.
  const partsBelowFolder = String(relativePath.result.value).split('/').slice(1);
  return path.split(/[\\/]/).slice(0, -partsBelowFolder.length).join(sep) || sep;
}

const chooseFiles = (accept: string) => `new Promise((resolve) => {
  const input = Object.assign(document.createElement('input'), { type: 'file', multiple: true });
  input.accept = ${JSON.stringify(accept)};
  input.onchange = () => resolve([...input.files]);
  input.oncancel = () => resolve([]);
  input.click();
})`;

/** Lets the sailor choose files. Returns their paths, none when they cancel. */
export async function pickFiles(page: Session, accept: string): Promise<string[]> {
  const { result } = await page.send('Runtime.evaluate', {
    expression: chooseFiles(accept),
    userGesture: true,
    awaitPromise: true,
  });
  const { objectId } = result;
  if (!objectId) return [];
  const properties = await page.send('Runtime.getProperties', { objectId, ownProperties: true });
  const fileIds = properties.result.flatMap(
    ({ value }) => (value?.className === 'File' ? value.objectId : []) ?? [],
  );
  return Promise.all(fileIds.map(async (id) => (await page.send('DOM.getFileInfo', { objectId: id })).path));
}
