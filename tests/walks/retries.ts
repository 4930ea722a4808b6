import { expect, test, type Locator, type Page } from '@playwright/test';

/**
 * Repeats steps until they pass. Actions, and expectations of `soon`, give up early within an attempt.
 * Each attempt may take longer than the one before, so that it is long enough on a slow machine too.
 */
export async function retry(page: Page, steps: (soon: typeof expect) => Promise<unknown>): Promise<void> {
  let timeout = 2000;
  try {
    await expect(async () => {
      timeout *= 1.5;
      page.setDefaultTimeout(timeout);
      await steps(expect.configure({ timeout }));
    }).toPass();
  } finally {
    page.setDefaultTimeout(test.info().project.use.actionTimeout ?? 0);
  }
}

/** Repeats an action until its result is visible, as a user would after an error. */
export const retryUntilVisible = (result: Locator, act: () => Promise<unknown>) =>
  retry(result.page(), async (soon) => {
    if (!(await result.isVisible())) await act();
    await soon(result).toBeVisible();
  });

/** The same for a notice, which disappears after a few seconds: looks at every frame, also during the action. */
export const retryUntilShown = (page: Page, notice: string, act: () => Promise<unknown>) =>
  retry(page, async () => {
    const shown = page.waitForFunction((text) => document.body.textContent?.includes(text), notice);
    await Promise.race([shown, act().then(() => shown)]);
  });

/** Makes every fifth request to matching addresses fail. */
export async function failEveryFifthRequest(page: Page, addresses: RegExp): Promise<void> {
  let count = 0;
  await page.route(addresses, (route) =>
    (count += 1) % 5 === 0 ? route.fulfill({ status: 503, json: { error: 'down' } }) : route.fallback(),
  );
}
