import { test as base, type Page } from '@playwright/test';
import { ACCOUNTS, simulateHost, signIn } from '../../tools/browser.mjs';

interface Client {
  /** Address of this test's world in the local service. Tests that start their own service overwrite it. */
  world: string;
  /** Opens the client at a route, signed in as a seed account, or as a guest if `as` is missing. */
  open(route?: string, as?: keyof typeof ACCOUNTS): Promise<Page>;
  /** Factor for the duration of new answers, for tests that do not depend on their speed. */
  setAnswerPace(pace: number): Promise<unknown>;
}

/** Closes the announcement dialog, which opens by itself at some point after startup. */
export async function closeNotices(page: Page): Promise<void> {
  await page.addLocatorHandler(
    page.getByRole('dialog', { name: '数字员工上线了' }),
    async (notice) => {
      // The dialog may disappear in the meantime, together with the page it opened on.
      await notice
        .getByRole('button', { name: '关闭' })
        .click({ timeout: 3000 })
        .catch(() => undefined);
    },
    // A click can fail on a busy machine. In that case the handler runs again.
    { noWaitAfter: true },
  );
}

/** Opens the built client with a simulated host and a new world in the local service for each test. */
export const test = base.extend<{ client: Client }>({
  client: async ({ context, page }, provide, info) => {
    await context.addInitScript(simulateHost);
    await closeNotices(page);
    const client: Client = {
      world: `${process.env['LANCE_SERVICE']}/w/${info.testId}-${info.retry}`,
      async open(route = '/chat', as) {
        const account = as && ACCOUNTS[as];
        if (account) await signIn(context, client.world, account);
        await page.goto(`${client.world}/#${route}`);
        return page;
      },
      setAnswerPace: (pace) => page.request.post(`${client.world}/standin/answers`, { data: { pace } }),
    };
    await provide(client);
  },
});
/** Presses the button with which offered work starts. Presses right after it appears are ignored. */
export async function acceptOffer(page: Page): Promise<void> {
  const start = page.getByLabel('需要你确认').getByRole('button', { name: /^开始/ });
  await start.waitFor({ timeout: 20_000 });
  await page.waitForTimeout(450);
  await start.click();
}

export { expect } from '@playwright/test';
