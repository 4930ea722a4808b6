import { expect, type Locator, type Page } from '@playwright/test';

/** Repeats an action until its result is visible, as a user would after an error. */
export const retryUntilVisible = (result: Locator, act: () => Promise<unknown>) =>
  expect(async () => {
    if (!(await result.isVisible())) await act();
    await expect(result).toBeVisible({ timeout: 2500 });
  }).toPass({ timeout: 30_000 });

/** Makes every fifth request to matching addresses fail. */
export async function failEveryFifthRequest(page: Page, addresses: RegExp): Promise<void> {
  let count = 0;
  await page.route(addresses, (route) =>
    (count += 1) % 5 === 0 ? route.fulfill({ status: 503, json: { error: 'down' } }) : route.fallback(),
  );
}
