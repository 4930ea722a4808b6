import type { Locator, Page } from '@playwright/test';

export const LARGE = { width: 1400, height: 1000 };
export const SMALL = { width: 800, height: 600 };

/** Switches between a large and a small window. Tests start in the large one. */
export const switchSize = (page: Page) =>
  page.setViewportSize(page.viewportSize()?.width === LARGE.width ? SMALL : LARGE);

/** Runs a check in the current window size, then in the other one, in which the test continues. */
export async function atBothSizes(page: Page, check: () => Promise<unknown>): Promise<void> {
  await check();
  await switchSize(page);
  await check();
}

/** Expects a control to be clickable in the current window size, then clicks it in the other one. */
export async function clickAtBothSizes(
  control: Locator,
  options: { position?: { x: number; y: number } } = {},
): Promise<void> {
  await control.click({ ...options, trial: true });
  await switchSize(control.page());
  await control.click(options);
}
