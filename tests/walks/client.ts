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

/** Withdraws the announcement that would open by itself at some point and cover what tests click. */
export const withdrawNotice = (world: string) =>
  fetch(`${world}/standin/faults`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ path: '/notification', body: { notification: null } }),
  });

/** Opens the built client with a simulated host and a new world in the local service for each test. */
export const test = base.extend<{ client: Client }>({
  client: async ({ context, page }, provide, info) => {
    await context.addInitScript(simulateHost);
    const client: Client = {
      world: `${process.env['LANCE_SERVICE']}/w/${info.testId}-${info.retry}`,
      async open(route = '/chat', as) {
        await withdrawNotice(client.world);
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
  await start.waitFor();
  await page.waitForTimeout(450);
  await start.click();
}

export { expect } from '@playwright/test';
