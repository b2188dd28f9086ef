/*
 * Answers three services with a single invented result each, into which a part of the request is
 * copied: the position for the camera, the search text for the two web searches. The rest of each
 * result is fixed, apart from the camera's time of update, which is ten minutes before the
 * request.
 */
import type { StandIn } from '../standin';

// Stand-ins for webcams and web searches, which show what a harbour looks like.

const IMAGE = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 16 9"><path fill="#3b82f6" d="M0 0h16v9H0z"/></svg>')}`;

/** One camera, at the requested position. */
export const windyWebcams: StandIn = {
  answer({ query }) {
    // Latitude comes first; parts after the second are ignored. Without `nearby` both are 0.
    const [latitude = 0, longitude = 0] = (query.get('nearby') ?? '').split(',').map(Number);
    return {
      body: {
        total: 1,
        webcams: [
          {
            webcamId: 1234567890,
            title: 'Port Fictif',
            status: 'active',
            viewCount: 9,
            lastUpdatedOn: new Date(Date.now() - 600_000).toISOString(),
            images: { current: { icon: IMAGE, thumbnail: IMAGE, preview: IMAGE } },
            location: { city: 'Port Fictif', latitude, longitude },
            urls: { detail: 'https://www.example.com/webcams/1234567890' },
          },
        ],
      },
    };
  },
};

/** A web search, in the format of SearXNG. */
export const searxng: StandIn = {
  answer({ query }) {
    const searchText = query.get('q') ?? '';
    const hit = { url: 'https://www.example.com/harbour', title: `${searchText} marina`, engine: 'stand-in' };
    const isImages = query.get('categories') === 'images';
    // Only a category of exactly `images` gives picture addresses in place of a text.
    const about = isImages
      ? { img_src: 'https://www.example.com/harbour.jpg', thumbnail_src: '' }
      : { content: 'A text about a harbour.' };
    return { body: { query: searchText, results: [{ ...hit, ...about }], suggestions: [] } };
  },
};

/** A web search, in the format of the service Exa. */
export const exa: StandIn = {
  answer({ body }) {
    // `JSON.parse` throws on an empty string, so an empty body is read as an empty object and the
    // search text is then empty too.
    const { query = '' } = JSON.parse(body || '{}') as { query?: string };
    const hit = {
      id: '1',
      title: `${query} marina`,
      url: 'https://www.example.com/marina',
      text: 'A text about a marina.',
      image: 'https://www.example.com/marina.jpg',
      extras: { imageLinks: [] },
    };
    return { body: { requestId: '1', results: [hit] } };
  },
};
