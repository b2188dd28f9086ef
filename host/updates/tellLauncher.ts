/**
 * Tells the launcher that this program works, or that it wants to be started anew when it has ended. An update that ends
 * without the first is put aside. Without a launcher nobody hears it.
 */
export function tellLauncher(message: 'started' | 'restart'): Promise<void> {
  return new Promise((resolve) => {
    if (process.send) process.send(message, () => resolve());
    else resolve();
  });
}
