import { expect, type Locator, type Page } from '@playwright/test';

/** Does it again for as long as it is refused, as a user would. */
export const until = (seen: Locator, act: () => Promise<unknown>) =>
  expect(async () => {
    if (!(await seen.isVisible())) await act();
    await expect(seen).toBeVisible({ timeout: 2500 });
  }).toPass({ timeout: 30_000 });

/** Of all questions to these addresses every fifth goes unanswered. */
export async function failEveryFifth(page: Page, addresses: RegExp): Promise<void> {
  let count = 0;
  await page.route(addresses, (route) =>
    (count += 1) % 5 === 0 ? route.fulfill({ status: 503, json: { error: 'down' } }) : route.fallback(),
  );
}
