import { test as base, type Page } from '@playwright/test';
import { ACCOUNTS, playHost, signIn } from '../../tools/browser.mjs';

interface Client {
  /** Address of this test's world of the local service; a test with a service of its own sets its own. */
  world: string;
  /** Opens the client at a route, signed in as a seed account or as a guest. */
  open(route?: string, as?: keyof typeof ACCOUNTS): Promise<Page>;
}

/** The built client in a browser that plays the host, with a fresh world of the service for each test. */
export const test = base.extend<{ client: Client }>({
  client: async ({ context, page }, provide, info) => {
    await context.addInitScript(playHost);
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
