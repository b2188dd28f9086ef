/**
 * Docker image of SearXNG, a search engine for the web. To update it, run `docker compose -f docker-compose.searxng.yml pull` in the
 * folder of that file.
 */
export const IMAGE = 'searxng/searxng:latest';
/** The port inside the container. */
const INNER_PORT = 8080;

export const COMPOSE_FILE = 'docker-compose.searxng.yml';
export const SETTINGS_FILE = 'settings.yml';
export const SECRET_FILE = 'secret.env';

export interface Container {
  name: string;
  port: number;
  /** The only page that may read the results. */
  pageOrigin: string;
}

/** The configuration of Docker and of the search engine, by file name. Written as JSON, which is valid YAML. */
export function containerFiles({ name, port, pageOrigin }: Container): Record<string, string> {
  const compose = {
    name,
    services: {
      searxng: {
        image: IMAGE,
        container_name: name,
        ports: [`127.0.0.1:${port}:${INNER_PORT}`],
        env_file: [`./${SECRET_FILE}`],
        environment: { FORCE_OWNERSHIP: 'false' }, // otherwise it changes the owner of the mounted file
        volumes: [`./${SETTINGS_FILE}:/etc/searxng/${SETTINGS_FILE}:ro`],
      },
    },
  };
  const settings = {
    use_default_settings: true,
    search: { formats: ['html', 'json'] },
    server: {
      limiter: false, // would block the program as a robot
      default_http_headers: { 'Access-Control-Allow-Origin': pageOrigin },
    },
  };
  const text = (value: object) => `${JSON.stringify(value, null, 2)}\n`;
  return { [COMPOSE_FILE]: text(compose), [SETTINGS_FILE]: text(settings) };
}

/** The content of `SECRET_FILE`: the key with which the search engine signs its own links. */
export const secretLine = (secret: string): string => `SEARXNG_SECRET=${secret}\n`;
