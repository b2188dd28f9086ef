/** Data that this installation has beside its page. Null when the file isn't there or can't be read. */
export async function readInstalledFile(path: string): Promise<unknown> {
  try {
    const answer = await fetch(path, { cache: 'no-cache' });
    return answer.ok ? await answer.json() : null;
  } catch {
    return null;
  }
}
