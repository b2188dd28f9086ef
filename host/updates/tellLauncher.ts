/**
 * What the launcher hears of this program. An update counts as good when its page `works`. When no version could do better,
 * because the program runs already or there is no screen, nothing is `decided`. A program that dies while it is `watching` is started again. Without a launcher nobody hears it.
 */
export type LauncherNews = 'opened' | 'works' | 'undecided' | 'restart' | 'watching' | 'idle';

export function tellLauncher(news: LauncherNews): Promise<void> {
  return new Promise((resolve) => {
    if (process.send) process.send(news, () => resolve());
    else resolve();
  });
}
