/*
 * Builds a small tree of fake browsers in a temporary folder and checks the order in which
 * `findBrowsers` lists them. Only empty shell scripts and links are needed, since the function
 * inspects files and starts none.
 */
import { chmod, mkdir, mkdtemp, rm, symlink, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { delimiter, dirname, join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { findBrowsers } from './findBrowser.mjs';

test.skipIf(process.platform !== 'linux')(
  'a snap is tried last, also when it is first on the PATH or started by a script, and the last browser first',
  async () => {
    const folder = await mkdtemp(join(tmpdir(), 'browsers-'));
    onTestFinished(() => rm(folder, { recursive: true }));
    // The execute bit matters: `findBrowsers` drops files that it may not run.
    const program = async (name: string, text: string) => {
      const path = join(folder, name);
      await mkdir(dirname(path), { recursive: true });
      await writeFile(path, `#!/bin/sh\n${text}\n`);
      await chmod(path, 0o755);
      return path;
    };
    const snap = await program('snap/bin/chromium', '');
    // Its folder isn't a snap's, so only the text "/snap/bin/" inside marks it as one.
    const script = await program('usr/chromium-browser', 'exec /snap/bin/chromium "$@"');
    const chrome = await program('opt/chrome', '');
    await symlink(chrome, join(folder, 'usr/google-chrome'));
    await symlink(join(folder, 'usr'), join(folder, 'bin')); // the same programs once more
    const PATH = ['snap/bin', 'usr', 'bin'].map((name) => join(folder, name)).join(delimiter);
    const usual = [join(folder, 'usr/google-chrome'), snap, script];
    expect(findBrowsers({ PATH })).toEqual(usual);
    // A preferred snap moves to the front and isn't listed twice; a path that doesn't exist is
    // dropped.
    expect(findBrowsers({ PATH }, [snap, '/removed'])).toEqual([snap, usual[0], script]);
    // The preferred path stands for its program, so "usr/google-chrome", a link to the same file,
    // disappears.
    expect(findBrowsers({ PATH }, [join(folder, 'bin/google-chrome')])).toEqual([
      join(folder, 'bin/google-chrome'),
      snap,
      script,
    ]);
    // The variable overrides even the preferred programs.
    expect(findBrowsers({ PATH, BRIVANTA_BROWSER: chrome }, [snap])).toEqual([chrome]);
  },
);
