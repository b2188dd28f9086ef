import { readdirSync, readFileSync } from 'node:fs';
import { extname, join } from 'node:path';
import { runnerImport } from 'vite';

const TYPES = { '.css': 'text/css', '.html': 'text/html', '.js': 'text/javascript', '.webp': 'image/webp' };

/** Reads a file of `docs`. The manual's pages in the features' folders are rendered into `en.html` and `fr.html`. */
async function read(name) {
  const content = readFileSync(join('docs', name));
  if (extname(name) !== '.html') return content;
  const { module } = await runnerImport('./tools/writeManual.tsx');
  return module.writeManual(String(content), name === 'fr.html' ? 'fr' : 'en');
}

/**
 * Vite plugin that serves the user manual under /docs, and adds it to the build.
 * @returns {import('vite').Plugin}
 */
export function manualPages() {
  return {
    name: 'manual-pages',
    configureServer({ middlewares }) {
      middlewares.use('/docs', async (request, response, next) => {
        const name = request.url.slice(1);
        if (!readdirSync('docs').includes(name)) return next();
        const content = await read(name).catch(next);
        if (content) response.setHeader('Content-Type', TYPES[extname(name)]).end(content);
      });
    },
    async generateBundle() {
      for (const name of readdirSync('docs')) {
        this.emitFile({ type: 'asset', fileName: `docs/${name}`, source: await read(name) });
      }
    },
  };
}
