import type { Page } from '@playwright/test';
import { expect, test } from './client';

const open = (page: Page, chat: number) => page.evaluate((id) => (location.hash = `#/chat/${id}`), chat);
const composer = (page: Page) => page.getByRole('textbox', { name: /输入公司名/ });

test('reopening a chat restores the reading position unless there are new messages', async ({ client }) => {
  const page = await client.open('/chat/116', 'complete');
  const messages = page.getByRole('log');
  const fromEnd = () =>
    messages.evaluate((box) => Math.round(box.scrollHeight - box.clientHeight - box.scrollTop));
  await expect(page.getByText('把客户异议归一下类')).toBeVisible();
  const jump = page.getByRole('button', { name: /^跳转到：/ }).nth(-12);
  const question = (await jump.getAttribute('aria-label'))!.replace('跳转到：', '');
  await jump.click();
  const line = messages.getByText(question, { exact: true }).last();
  await expect(page.getByRole('button', { name: '回到最新消息' })).toBeVisible();
  await line.hover(); // waits until the line stops moving
  const top = (await line.boundingBox())!.y;

  await open(page, 102);
  await expect(page.getByText('用一句话说说它靠不靠谱')).toBeVisible();
  await open(page, 116);
  await expect.poll(async () => Math.round((await line.boundingBox())?.y ?? 0)).toBe(Math.round(top));

  await composer(page).fill('再给我一个建议');
  await composer(page).press('Enter');
  await expect.poll(fromEnd).toBe(0);
  await open(page, 102);
  await expect(page.getByText('用一句话说说它靠不靠谱')).toBeVisible();
  await open(page, 116);
  await expect(page.getByText('再给我一个建议')).toBeVisible();
  await expect.poll(fromEnd).toBe(0);
});

test('scrolling up during an answer stops auto-scrolling, and a button leads back to the end', async ({
  client,
}) => {
  const page = await client.open('/chat', 'complete');
  await composer(page).fill('很长');
  await composer(page).press('Enter');
  const messages = page.getByRole('log');
  await expect.poll(() => messages.evaluate((box) => box.scrollTop)).toBeGreaterThan(300);
  await messages.hover();
  await page.mouse.wheel(0, -200);
  const back = page.getByRole('button', { name: '回到最新消息' });
  await expect(back).toBeVisible();
  await back.click();
  await expect(back).toBeHidden();
});

test('the list stays where the browser scrolls it, such as to a text found in the page', async ({
  client,
}) => {
  const page = await client.open('/chat/116', 'complete');
  const messages = page.getByRole('log');
  await expect(page.getByText('把客户异议归一下类')).toBeVisible();
  const scrollUp = () =>
    messages.evaluate(async (box) => {
      box.scrollTop -= 600;
      for (let frame = 0; frame < 3; frame += 1) await new Promise(requestAnimationFrame);
      return box.scrollHeight - box.clientHeight - box.scrollTop;
    });
  // Until the list has settled, it returns to its end.
  await expect.poll(scrollUp).toBeGreaterThan(300);
});

test('the visible text stays in place when the results panel opens and closes', async ({ client }) => {
  const page = await client.open('/chat/110', 'complete');
  await page.setViewportSize({ width: 1200, height: 600 });
  const close = page.getByRole('button', { name: '关闭面板' });
  await close.click();
  const line = page.getByRole('log').getByText('让我给它写一封开发信');
  await page.getByRole('log').hover();
  await page.mouse.wheel(0, -400);
  await line.hover(); // waits until the line stops moving
  const { y } = (await line.boundingBox())!;
  const moved = async () => Math.abs(((await line.boundingBox())?.y ?? 0) - y);
  await page.waitForTimeout(300);
  await page.getByRole('button', { name: '潜客列表', exact: true }).click();
  await expect(close).toBeVisible();
  await expect.poll(moved).toBeLessThan(40);
  await close.click();
  await expect(close).toBeHidden();
  await expect.poll(moved).toBeLessThan(40);
});

test('the results panel keeps its scroll position when the user leaves the chat and returns', async ({
  client,
}) => {
  const page = await client.open('/chat/110', 'complete');
  const list = page.getByRole('complementary', { name: '结果面板' }).getByRole('list', { name: '潜客' });
  const top = async () => Math.round((await list.boundingBox())?.y ?? 0);
  await list.getByRole('article').nth(1).hover();
  const start = await top();
  await page.mouse.wheel(0, 1500);
  await expect.poll(top).toBe(start - 1500);
  await page.getByRole('button', { name: '智能体', exact: true }).click();
  await expect(list).toBeHidden();
  await page.goBack();
  await expect.poll(top).toBe(start - 1500);
});

test('text does not move while it is being selected during an answer', async ({ client }) => {
  const page = await client.open('/chat', 'complete');
  await composer(page).fill('很长');
  await composer(page).press('Enter');
  const messages = page.getByRole('log');
  const place = () => messages.evaluate((box) => [box.scrollTop, box.scrollHeight] as const);
  await expect.poll(async () => (await place())[0]).toBeGreaterThan(300);
  let top = 0;
  // The growing answer may carry the text away before the mouse is down; then nothing is selected.
  do {
    const line = (await messages.locator('p').last().boundingBox())!;
    await page.mouse.move(line.x + 4, line.y + 10);
    await page.mouse.down();
    const [position, height] = await place();
    top = position;
    await expect.poll(async () => (await place())[1]).toBeGreaterThan(height + 100);
    await page.mouse.move(line.x + 60, line.y + 10, { steps: 4 });
    await page.mouse.up();
  } while (await page.evaluate(() => getSelection()?.isCollapsed));
  expect((await place())[0]).toBe(top);
});

test('a banner that loads late does not move the input of an empty chat', async ({ client, request }) => {
  await request.post(`${client.world}/standin/faults`, { data: { path: '/kb/*', slow: 1500 } });
  const page = await client.open('/chat', 'newcomer');
  const before = await composer(page).boundingBox();
  await expect(page.getByRole('region', { name: '企业档案引导' })).toBeVisible();
  expect(await composer(page).boundingBox()).toEqual(before);
});

test('values of the wrong type do not affect the rest of a message', async ({ client }) => {
  const odd = { a: 1 };
  const data = [
    { id: 1, type: 'USER', message: 42, files: 'x', quotes: [null] },
    { id: 2, type: 'SYSTEM', message: odd, status: odd, actions: 'x', feedback_type: 7 },
    { id: 3, type: 'SYSTEM', message: '读得到的回答', actions: [null, odd, 7], points_details: odd },
    null,
    {
      id: 4,
      type: 'SYSTEM',
      interrupts: [null, { message: odd, options: [null, { label: '继续' }], questions: 'x' }],
    },
  ];
  const page = await client.open('/chat', 'complete');
  await page.route('**/chats/102/messages*', (route) => route.fulfill({ json: { data } }));
  await open(page, 102);
  await expect(page.getByRole('log')).toContainText('读得到的回答');
  await expect(page.getByRole('log')).toContainText('42');
  await expect(page.getByText('继续', { exact: true })).toBeVisible();
  await expect(page.getByText('这条消息无法完整显示')).toHaveCount(0);
});

test('HTML in a diagram label can neither open popovers nor submit forms', async ({ client }) => {
  const label = `<button popovertarget='cover'>看大图</button><div popover id='cover'>请重新登录</div><form><button>登录</button></form>`;
  const message = `\`\`\`mermaid\nflowchart LR\n  A["${label}"] --> B[买家]\n\`\`\``;
  const page = await client.open('/chat', 'complete');
  await page.route('**/chats/102/messages*', (route) =>
    route.fulfill({ json: { data: [{ id: 1, type: 'SYSTEM', message }] } }),
  );
  await open(page, 102);
  const drawing = page.getByRole('log').locator('svg', { hasText: '买家' });
  await drawing.getByText('看大图', { exact: true }).dispatchEvent('click');
  await expect(page.locator(':popover-open')).toHaveCount(0);
  // Submitting a form would reload the client.
  await expect(drawing.locator('form')).toHaveCount(0);
});
