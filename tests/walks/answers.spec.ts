import type { Page } from '@playwright/test';
import { startLocalService } from '../../tools/local-service.mjs';
import { changeUser } from './change-user';
import { expect, test } from './client';

const composer = (page: Page) => page.getByRole('textbox', { name: /输入公司名/ });
const log = (page: Page) => page.getByRole('log');
const stopButton = (page: Page) => page.getByRole('button', { name: '停止' });
const questions = (page: Page, text: string) => log(page).getByText(text, { exact: true });

async function send(page: Page, text: string): Promise<void> {
  await composer(page).fill(text);
  await composer(page).press('Enter');
}
const control = (world: string, what: string, body: object) =>
  fetch(`${world}/standin/${what}`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify(body),
  });
/** The visible text, without the styles of diagrams (they contain generated ids) and relative times. */
const visibleText = (page: Page) =>
  log(page).evaluate((box) => {
    const copy = box.cloneNode(true) as Element;
    for (const style of copy.querySelectorAll('style')) style.remove();
    return copy.textContent?.replaceAll(/刚刚|\d+分钟前/g, '');
  });

/** Distance between the visible part and the end of the chat. */
const distanceToEnd = (page: Page) =>
  log(page).evaluate((box) => box.scrollHeight - box.clientHeight - box.scrollTop);

/** Waits for the end of the answer and expects a page without cached messages to show the same text. */
async function expectAsStored(page: Page): Promise<void> {
  await expect(stopButton(page)).toHaveCount(0);
  const chat = /\/chat\/(\d+)/.exec(page.url())?.[1] ?? '';
  const fresh = await page.context().newPage();
  await fresh.addInitScript((key) => {
    for (const name of Object.keys(localStorage)) if (name.includes(key)) localStorage.removeItem(name);
  }, `chat_messages_${chat}`);
  await fresh.goto(page.url());
  await expect(async () => expect(await visibleText(page)).toBe(await visibleText(fresh))).toPass();
  await fresh.close();
}

test('an answer resumes after a lost connection, a reload and a service restart, in two windows', async ({
  client,
}, info) => {
  const dataFile = info.outputPath('worlds.json');
  let service = await startLocalService({ dataFile, port: '0' });
  try {
    client.world = `${service.origin}/w/own`;
    const page = await client.open('/chat', 'complete');
    await control(client.world, 'answers', { pace: 0.12 });
    await control(client.world, 'faults', { path: '/chats/:id/messages', method: 'POST', cutAfter: 150 });
    await send(page, '写一篇很长的指南');
    await expect(log(page)).toContainText('先算清楚利润');
    await page.reload();
    const other = await page.context().newPage();
    await other.goto(page.url());
    await expect(log(other)).toContainText('开发节奏');

    service.stop('SIGKILL');
    await page.waitForTimeout(1000);
    service = await startLocalService({ dataFile, port: new URL(service.origin).port });
    await expectAsStored(page);
    await expectAsStored(other);
    await expect(questions(page, '写一篇很长的指南')).toHaveCount(1);
    for (const reader of [page, other]) await expect.poll(() => distanceToEnd(reader)).toBeLessThan(50);
  } finally {
    service.stop();
  }
});

test('two answers run in parallel while the user switches between the chats', async ({ client }) => {
  const page = await client.open('/chat', 'complete');
  await control(client.world, 'answers', { pace: 0.5 });
  const chats: string[] = [];
  for (const question of ['给德国批发商写一封开发信', '给波兰批发商写一封开发信']) {
    // `first()`, because untitled chats in the list below have the same name.
    await page.getByRole('navigation').getByRole('button', { name: '新对话', exact: true }).first().click();
    await send(page, question);
    await expect(page).toHaveURL(/#\/chat\/\d+$/);
    chats.push(page.url());
  }
  for (const step of Array(12).keys()) {
    await page.goto(chats[step % 2]!);
    await page.waitForTimeout(step * 20);
  }
  for (const [at, own, others] of [
    [0, '给德国批发商写一封开发信', '给波兰批发商写一封开发信'],
    [1, '给波兰批发商写一封开发信', '给德国批发商写一封开发信'],
  ] as const) {
    await page.goto(chats[at]!);
    await expect(questions(page, own)).toHaveCount(1);
    await expect(questions(page, others)).toHaveCount(0);
    await expectAsStored(page);
  }
});

test('a rejected message returns to the input and appears only once after resending', async ({ client }) => {
  const page = await client.open('/chat', 'complete');
  // On a busy computer, the user is faster than what loads after the first screen.
  await page.route(/persist-attachments/, () => {});
  await control(client.world, 'faults', { path: '/chats', method: 'POST', status: 500, times: 1 });
  await send(page, '你好 👋');
  await expect(composer(page)).toHaveValue('你好 👋');

  const refusal = { status: 402, code: 40001, error: '小鱼干不足' };
  await control(client.world, 'faults', {
    path: '/chats/:id/messages',
    method: 'POST',
    ...refusal,
    times: 1,
  });
  await composer(page).press('Enter');
  await expect(log(page)).toContainText('未发送成功');
  await expect(composer(page)).toHaveValue('你好 👋');
  await log(page).getByRole('button', { name: '重试' }).click();
  await expect(composer(page)).toHaveValue('');
  await expect(stopButton(page)).toBeVisible();
  await expectAsStored(page);
  await expect(questions(page, '你好 👋')).toHaveCount(1);
});

test('an answer can be stopped and requested again; the next user sees none of it', async ({ client }) => {
  const page = await client.open('/customer', 'complete');
  await page.goto(`${client.world}/#/chat`);
  const question = '给德国批发商写一封开发信';
  // Questions that the service does not have yet are withdrawn on stopping, and stay on the device on signing out.
  const ask = async () => {
    const received = page.waitForResponse(
      (answer) => answer.url().includes('/messages?check=false') && answer.ok(),
    );
    await send(page, question);
    await received;
  };
  await ask();
  await stopButton(page).click();
  await expect(stopButton(page)).toHaveCount(0);
  await ask();
  await expect(questions(page, question)).toHaveCount(2);
  await expect(log(page)).toContainText('了解收件人');
  // The device keeps a question until its answer begins.
  const stored = () => page.evaluate(() => JSON.stringify(localStorage));
  await expect.poll(stored).not.toContain('unsent-messages');
  const chat = page.url();
  await composer(page).fill('只给自己看的草稿');
  await page.evaluate(() => {
    const quotes = [{ type: 'company_basic', id: 145, display_name: 'Rheinkamp Handels GmbH' }];
    window.dispatchEvent(new CustomEvent('chat:composerAddQuotes', { detail: { quotes } }));
  });
  const company = page.getByRole('button', { name: '移除引用 Rheinkamp Handels GmbH' });
  await expect(company).toBeVisible();

  await changeUser(page, client.world, '13800000006');
  // Signing out ended the answer, so screen readers must not announce it as completed.
  expect(await page.locator('[data-for-readers]').allTextContents()).not.toContainEqual(
    expect.stringContaining('回答完成'),
  );
  await page.goto(chat);
  await expect(composer(page)).toHaveValue('');
  await expect(company).toHaveCount(0);
  await page.waitForTimeout(1000);
  await expect(page.getByText(question)).toHaveCount(0);
  expect(await stored()).not.toContain(question);

  await changeUser(page, client.world, '13800000001');
  await page.goto(chat);
  await expect(questions(page, question)).toHaveCount(2);
  await expectAsStored(page);
  await expect(composer(page)).toHaveValue('只给自己看的草稿');
  await expect(company).toBeVisible();
});
