import type { Browser, Page } from '@playwright/test';
import type { Figure } from '../bench';
import {
  browserCpuMs,
  PAN_STEPS,
  pan,
  sum,
  tasksDuring,
  withBrivanta,
  ZOOM_STEPS,
  zoom,
} from '../pageBenchmarks';

/** A saved route with `count` waypoints that winds through the Atlantic off Europe. */
function winding(number: number, count: number) {
  const waypoints = Array.from({ length: count }, (_, i) => ({
    id: `wp-${number}-${i}`,
    lat: 38 + 10 * (i / count) + Math.sin(i / 5 + number),
    lng: -22 + (number % 10) + Math.cos(i / 7 + number),
    name: `Mark ${i + 1}`,
  }));
  return {
    id: `r-${number}`,
    name: `Passage ${number}`,
    color: '#f59e0b',
    createdAt: '',
    visible: true,
    waypoints,
  };
}

/** Opens the page with some saved routes and the Routes tab, and measures it. */
const withRoutes = <T>(
  routes: readonly object[],
  measure: (page: Page, browser: Browser) => Promise<T>,
): Promise<T> => {
  const stored = { 'brivanta-saved-routes': routes, 'brivanta-active-route': 'r-0' };
  return withBrivanta({ view: { lat: 43, lng: -18, zoom: 6 }, stored }, async (page, browser) => {
    await page.getByRole('tab', { name: 'Routes' }).click();
    await page.getByRole('button', { name: /^Passage 0/ }).waitFor();
    await page.getByRole('button', { name: 'WPT 1', exact: true }).waitFor();
    return measure(page, browser);
  });
};

/** A drag and a zoom of the chart beside the open Routes tab. */
export async function chartWithRoutes(): Promise<Figure[]> {
  const measure = (state: string) => async (page: Page, browser: Browser) => {
    await pan(page, 700); // warm-up: the first frames take longer
    const panned = await tasksDuring(browser, page, () => pan(page, 700));
    const zoomed = await tasksDuring(browser, page, () => zoom(page, 400));
    // By the frames of a drag, because a busy computer slows both.
    const dragFrameMs = (await browserCpuMs(browser, () => pan(page, 700))) / PAN_STEPS;
    const zoomStepMs = (await browserCpuMs(browser, () => zoom(page, 400))) / ZOOM_STEPS;
    return [
      { label: `${state}: a frame of a drag`, measured: sum(panned) / PAN_STEPS, atMost: 20, unit: 'ms' },
      { label: `${state}: longest task of a drag`, measured: Math.max(...panned), atMost: 50, unit: 'ms' },
      { label: `${state}: longest task of a zoom`, measured: Math.max(...zoomed), atMost: 50, unit: 'ms' },
      {
        label: `${state}: a step of zoom, whole browser`,
        measured: zoomStepMs / dragFrameMs,
        atMost: 20,
        unit: 'frames of a drag',
      },
    ];
  };
  const fifty = Array.from({ length: 50 }, (_, i) => winding(i, 10));
  return [
    ...(await withRoutes(fifty, measure('50 routes'))),
    ...(await withRoutes([winding(0, 500)], measure('500 waypoints'))),
  ];
}
