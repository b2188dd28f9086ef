/*
 * Answers questions over loopback HTTP with passages from two built-in texts and from Markdown
 * files in the user's data folder. Opening reads the files, builds the search over all passages
 * and only then starts the server, so the searched texts stay fixed while it runs. The base class
 * takes the status and the stop function that opening returns, while the page learns the address
 * through the bridge and can then ask the server directly.
 */
import { mkdir, readdir, readFile } from 'node:fs/promises';
import { join } from 'node:path';
import * as v from 'valibot';
import type { Words } from '../../common/fault';
import { passagesOf, searchIn, type TextPassage } from '../../common/searchPassages';
import type { ServiceMessage } from '../../common/servicesRegistry';
import english from '../../data/handbook/en.md?raw';
import french from '../../data/handbook/fr.md?raw';
import { type BridgeOf, bridgeEvent, bridgeMethod, type Host, type LocalService } from '../localService';
import { json, plainText, startLoopbackServer } from '../loopbackServer';
import { openPort } from '../ports';
import { type ServiceStatus, Supervisor } from '../supervisor';

const PORT = 8042;

/** Searches the handbook on navigation without instruments, and the sailor's own files, for the AI assistants. */
export const service = ({ environment }: Host) => {
  const handbook = new RagManager({
    port: environment.portFor(PORT),
    pageOrigin: environment.pageOrigin,
    folder: join(environment.userDataFolder, 'handbook'),
  });
  return {
    order: 80,
    lifecycle: handbook,
    panelEntry: {
      id: 'rag',
      label: ['Handbook search', 'Recherche dans le manuel d’urgence'],
      kind: 'host',
      ports: [PORT],
      description: [
        `Searches the handbook, and the Markdown files in ${handbook.folder} (port ${PORT})`,
        `Cherche dans le manuel d’urgence et dans les fichiers Markdown de ${handbook.folder} (port ${PORT})`,
      ],
      autoStart: true,
    },
    bridge: {
      rag: {
        getStatus: bridgeMethod('rag:status', () => handbook.getStatus()),
        getEndpoint: bridgeMethod('rag:getEndpoint', () => handbook.getEndpoint()),
        restart: bridgeMethod('rag:restart', async () => {
          await handbook.restart();
          return handbook.getStatus();
        }),
        onStatusChanged: bridgeEvent<RagServerStatus>('rag:statusChanged', (emit) =>
          handbook.onStatusChange(emit),
        ),
      },
    },
  } satisfies LocalService;
};

declare module '../../common/desktopBridge' {
  interface DesktopBridge extends BridgeOf<typeof service> {}
}

export interface RagServerStatus extends ServiceStatus {
  /** The number of text passages that are searched. */
  chunks?: number;
  port?: number;
}

interface RagOptions {
  /** The server's usual port; 0 means any free one. */
  port: number;
  pageOrigin: string;
  /** For the sailor's own Markdown files. */
  folder: string;
}

/**
 * Without top_k, 5 results are asked for. A value of 0, 51 or 2.5 fails the whole question rather
 * than being moved into the range.
 */
const Question = v.object({
  query: v.string(),
  top_k: v.optional(v.pipe(v.number(), v.integer(), v.minValue(1), v.maxValue(50)), 5),
});

export class RagManager extends Supervisor<RagServerStatus> {
  readonly folder: string;
  private readonly options: RagOptions;
  /**
   * Holds the configured port until a server is open, then the port it really got. If 0 was
   * configured, the endpoint is of use only after the start.
   */
  private port: number;

  constructor(options: RagOptions) {
    super('rag-server', {
      state: 'stopped',
      message: ['RAG not started', 'Manuel d’urgence pas encore ouvert'],
    });
    this.options = options;
    this.folder = options.folder;
    this.port = options.port;
  }

  getEndpoint(): string {
    return `http://127.0.0.1:${this.port}`;
  }

  protected override stoppedMessage(): ServiceMessage {
    return ['RAG server stopped', 'Recherche dans le manuel d’urgence arrêtée'];
  }

  protected override failureMessage([english, french]: Words): ServiceMessage {
    return [`RAG startup failed: ${english}`, `Échec de l’ouverture du manuel d’urgence : ${french}`];
  }

  protected override async open() {
    // The files are read once per opening, so a new or edited file is found only after the next
    // one.
    const ownFiles = await readOwnFiles(this.folder);
    const passages = [...passagesOf(english), ...passagesOf(french), ...ownFiles.passages];
    const search = searchIn(passages);
    // Takes the configured port, not the last one used, so each opening asks for the usual port
    // again.
    const { port, pageOrigin } = this.options;
    const server = await startLoopbackServer(
      await openPort(port),
      {
        '/health': () => json({ status: 'ok', chunks: passages.length }),
        async '/search'({ method, body }) {
          if (method !== 'POST') return plainText(405, 'POST a question');
          const request = v.safeParse(Question, await readJson(body));
          if (!request.success) return plainText(400, 'query must be a text, top_k a number from 1 to 50');
          return json({ results: search(request.output.query, request.output.top_k) });
        },
      },
      { origin: pageOrigin, methods: 'GET, POST', requestHeaders: 'Content-Type' },
    );
    this.port = server.port;
    // Empty if every file could be read; the && below then adds an empty text, and the message
    // ends after the count.
    const unreadable = ownFiles.unreadable.join(', ');
    return {
      message: [
        `RAG ready (${passages.length} chunks)${unreadable && `. These can't be read: ${unreadable}`}`,
        `Manuel d’urgence prêt (${passages.length} passages)${unreadable && `. Illisibles : ${unreadable}`}`,
      ] as const,
      chunks: passages.length,
      port: server.port,
      stop: () => server.close(),
    };
  }
}

async function readJson(body: () => Promise<Buffer>): Promise<unknown> {
  try {
    return JSON.parse(String(await body()));
  } catch {
    // Null is no object, so a malformed body such as a lone brace fails the check against Question
    // and gets status 400, instead of an exception in the route.
    return null;
  }
}

/** Reads the sailor's Markdown files, and names those that can't be read. A passage without a heading gets the file's name. */
async function readOwnFiles(folder: string): Promise<{ passages: TextPassage[]; unreadable: string[] }> {
  // Creates the folder if it is missing; without this, readdir would throw and the built-in texts
  // could not be searched either.
  await mkdir(folder, { recursive: true });
  // Sorted because readdir promises no order. A folder whose name ends in .md passes this filter
  // too, and fails at the read below.
  const names = (await readdir(folder)).filter((name) => /\.md$/i.test(name)).sort();
  const unreadable: string[] = [];
  const passages: TextPassage[] = [];
  for (const name of names) {
    // A failed read becomes null and costs only that file. The comparison with null matters,
    // because an empty file gives an empty text and still counts as readable.
    const markdown = await readFile(join(folder, name), 'utf8').catch(() => null);
    if (markdown === null) unreadable.push(name);
    else
      passages.push(
        ...passagesOf(markdown).map((passage) => ({ ...passage, section: passage.section || name })),
      );
  }
  return { passages, unreadable };
}
