import type { Locator, Page } from '@playwright/test';
import { changeUser } from './change-user';
import { expect, test } from './client';
import { atBothSizes, clickAtBothSizes } from './window-sizes';

const composer = (page: Page) => page.getByRole('textbox', { name: /输入公司名/ });
const step = (page: Page, name: string) => page.getByRole('dialog', { name });
// `first()`, because an untitled chat below the button "新对话" has the same name.
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).first();
const press = (page: Page, name: string) => button(page, name).click();

/** Waits for the tour, which starts automatically after the announcement has been closed. */
const waitForTour = (page: Page) => expect(step(page, '澜策的对话框')).toBeVisible();
/** Follows the tour to the sample search, which the tour completes and sends itself. */
async function search(page: Page, click = (control: Locator) => control.click()): Promise<void> {
  await waitForTour(page);
  await click(button(page, '下一步'));
  await click(button(page, '客户挖掘'));
  await expect(composer(page)).toHaveValue(/^帮我挖掘潜在客户/);
  await click(step(page, '补全画像').getByRole('button', { name: '下一步' }));
}
/** Expects the tour to be over and the input to be usable. */
async function expectTourEnded(page: Page): Promise<void> {
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await composer(page).fill('找法国的买家');
  await expect(composer(page)).toHaveValue('找法国的买家');
}

test('the tour guides a new user through a first search and is shown only once', async ({ client, page }) => {
  await client.setAnswerPace(0.2);
  await client.open('/chat', 'newcomer');
  await search(page, clickAtBothSizes);
  await expect(step(page, '潜客列表')).toBeVisible();
  // The window buttons stay usable.
  await clickAtBothSizes(button(page, '最小化'));
  await clickAtBothSizes(button(page, '下一步'));
  await atBothSizes(page, () => expect(step(page, '追问')).toBeVisible());
  await clickAtBothSizes(button(page, '下一步'));
  await clickAtBothSizes(button(page, '开启澜策之旅'));
  await expect(composer(page)).toHaveValue('帮我对以上公司进行一次完整的背调。');
  const company = page.getByRole('button', { name: /^移除引用/ });
  await atBothSizes(page, () => expect(company).toBeVisible());

  await clickAtBothSizes(button(page, '新对话'));
  await clickAtBothSizes(page.getByRole('button', { name: '十分钟找到 18 家法国太阳能灯买家' }).first());
  await clickAtBothSizes(page.getByRole('dialog').getByRole('button', { name: '做同款' }));
  // Slow enough for the answer to be unfinished in both sizes.
  await client.setAnswerPace(5);
  await clickAtBothSizes(button(page, '发送'));
  await atBothSizes(page, () => expect(page.getByRole('button', { name: '停止' })).toBeVisible());
  await page.reload();
  await expect(page.getByRole('log', { name: '消息' })).toContainText('法国');
  await clickAtBothSizes(button(page, '新对话'));
  await atBothSizes(page, () => expect(page.getByText('换一批')).toBeVisible());
  await expectTourEnded(page);
});

const fault = (page: Page, world: string, more: object) =>
  page.request.post(`${world}/standin/faults`, { data: { path: '/chats/:id/replay', ...more } });

const ENDS: [string, (page: Page, world: string) => Promise<void>][] = [
  [
    'skipping it with the keyboard before the service has responded',
    async (page, world) => {
      await fault(page, world, { path: '/user-info/:id', method: 'PATCH', slow: 3000 });
      await waitForTour(page);
      await page.keyboard.press('Escape');
      await page.waitForTimeout(1000);
    },
  ],
  [
    'opening another page while the search is being typed',
    async (page) => {
      await search(page);
      await press(page, '客户');
      await press(page, '聊天');
      await expect(page.getByText('今天可以帮你做点什么')).toBeVisible();
      await expect(composer(page)).toHaveValue('');
    },
  ],
  [
    'an error in the search',
    async (page, world) => {
      await fault(page, world, { status: 404 });
      await search(page);
      await expect(page.getByText('服务暂时不可用')).toBeVisible();
      await expect(page.getByRole('log', { name: '消息' })).toHaveCount(0);
    },
  ],
  [
    'losing the connection and opening another chat',
    async (page, world) => {
      await fault(page, world, { cutAfter: 5 });
      await search(page);
      await expect(page.getByRole('log', { name: '消息' })).toBeVisible();
      await press(page, '新对话');
    },
  ],
  [
    'signing out during the answer',
    async (page, world) => {
      await search(page);
      await expect(page.getByRole('log', { name: '消息' })).toBeVisible();
      await changeUser(page, world, '13800000008');
      await press(page, '聊天');
    },
  ],
];
for (const [what, leave] of ENDS)
  test(`the tour ends after ${what}`, async ({ client }) => {
    const page = await client.open('/chat', 'newcomer');
    await leave(page, client.world);
    await expectTourEnded(page);
  });
