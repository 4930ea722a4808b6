import { test as base, type Page } from '@playwright/test';
import { ACCOUNTS, simulateHost, signIn } from '../../tools/browser.mjs';

interface Client {
  /** Address of this test's world of the local service; a test with a service of its own sets its own. */
  world: string;
  /** Opens the client at a route, signed in as a seed account or as a guest. */
  open(route?: string, as?: keyof typeof ACCOUNTS): Promise<Page>;
}

/** The service's latest notice opens by itself once there is time for it, over whatever is being done. */
async function closeNotices(page: Page): Promise<void> {
  await page.addLocatorHandler(
    page.getByRole('dialog', { name: '数字员工上线了' }),
    async (notice) => {
      // It may go by itself, with the page that it opened over.
      await notice
        .getByRole('button', { name: '关闭' })
        .click({ timeout: 3000 })
        .catch(() => undefined);
    },
    // On a busy machine a press may come to nothing: then the next look presses again.
    { noWaitAfter: true },
  );
}

/** The built client in a browser that plays the host, with a fresh world of the service for each test. */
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
    };
    await provide(client);
  },
});
export { expect } from '@playwright/test';
