import type { Page, Route } from '@playwright/test';
import { expect, test } from './client';
import { retry } from './retries';
import { clickAtBothSizes, LARGE, SMALL, switchSize } from './window-sizes';

const SECOND = 1000;
const card = (page: Page, name: string | RegExp) => page.getByRole('article', { name });
const companyOf = (page: Page) => card(page, 'Westmere Supply Inc.');
const subjectsOf = (page: Page) => companyOf(page).getByRole('textbox', { name: '邮件主题' });
const mailsOf = (page: Page) => companyOf(page).getByRole('button', { name: /发送邮件 展开详情/ });
const search = (page: Page, text: string) => page.getByPlaceholder('搜索公司、域名、联系人...').fill(text);
const inDialog = (page: Page, name: string | RegExp) =>
  page.getByRole('dialog').getByRole('button', { name });

test('plans, edits and approves outreach, one company at a time and in batches', async ({ client }) => {
  const page = await client.open('/outreach?agentId=21', 'complete');
  const later = (ms: number) => page.request.post(`${client.world}/standin/clock`, { data: { advance: ms } });
  const company = companyOf(page);

  await test.step('approve a proposed company and wait for its plan', async () => {
    await clickAtBothSizes(company.getByRole('button', { name: '批准', exact: true }).last());
    await expect(page.getByText('已排到这个列表的后面')).toBeVisible();
    // Only cards near the visible part of the list are rendered, so the company must be the first.
    await search(page, 'Westmere Supply');
    await later(15 * SECOND);
    await expect(company.getByRole('button', { name: '全部批准' })).toBeVisible();
  });

  await test.step('edit, approve and send its first mail', async () => {
    // In a small window the centre of the row is an address that is copied on click.
    await clickAtBothSizes(mailsOf(page).first(), { position: { x: 12, y: 12 } });
    await subjectsOf(page).fill('LED panels for your spring range');
    await company.getByRole('textbox', { name: '邮件正文' }).fill('Dear team, shall we send two samples?');
    await clickAtBothSizes(company.getByRole('checkbox', { name: '立即发送' }).first());
    await clickAtBothSizes(company.getByRole('button', { name: '批准并立即发' }));
    await expect(page.getByText('已批准并触发立即发送')).toBeVisible();
    await expect(company.getByText('LED panels for your spring range').first()).toBeVisible();
  });

  await test.step('an incoming reply does not disturb editing the next mail', async () => {
    // Two windows, because the reply arrives only once.
    const smallWindow = await page.context().newPage();
    await smallWindow.setViewportSize(SMALL);
    await smallWindow.goto(page.url());
    await search(smallWindow, 'Westmere Supply');
    await expect(smallWindow.getByRole('article')).toHaveCount(1);
    await page.setViewportSize(LARGE);
    const windows = [page, smallWindow];
    const subjects = windows.map((one) => subjectsOf(one).last());
    for (const [at, one] of windows.entries()) {
      await mailsOf(one).last().click();
      // The text typed in the first window also appears in the second.
      if (at) await expect(subjects[at]!).toHaveValue('One more thought');
      await subjects[at]!.fill('One more thought');
    }
    const places = await Promise.all(subjects.map((field) => field.boundingBox()));
    const reloads = windows.map((one) => one.waitForResponse(/\/outreach\/workbench\?/));
    await later(120 * SECOND);
    await Promise.all(reloads);
    for (const [at, field] of subjects.entries()) {
      await expect(field).toBeFocused();
      await expect(field).toHaveValue('One more thought');
      expect(await field.boundingBox()).toEqual(places[at]);
    }
    await smallWindow.close();
  });

  await test.step('batch approval skips companies with unsaved edits and says so', async () => {
    await clickAtBothSizes(company.getByRole('checkbox', { name: /^选择/ }));
    await clickAtBothSizes(page.getByRole('button', { name: '批量批准' }));
    await expect(page.getByText('1 家的邮件你已修改，请在卡片上逐家批准')).toBeVisible();
    await expect(page.getByRole('dialog')).toHaveCount(0);
    await clickAtBothSizes(page.getByRole('button', { name: '清空已选' }));
  });

  await test.step('batch approval for two assistants, one without a mailbox, reports the number of failures', async () => {
    await search(page, '');
    await clickAtBothSizes(page.getByRole('button', { name: /^全部助手/ }));
    await clickAtBothSizes(page.getByRole('tab', { name: /^待审批/ }));
    for (const [name, place] of [
      ['Luna', 1],
      ['Mara', 0],
    ] as const) {
      await switchSize(page);
      const group = page.getByRole('region', { name, exact: true });
      // Cards are rendered when they scroll into view. The group is replaced when the list has loaded.
      await retry(page, async () => {
        await group.scrollIntoViewIfNeeded();
        await group.getByRole('checkbox', { name: /^选择/ }).nth(place).click();
      });
    }
    await clickAtBothSizes(page.getByRole('button', { name: '批量批准' }));
    // Looks at every frame, because the message disappears after a few seconds.
    const result = page.waitForFunction(() => document.body.textContent?.includes('完成 1 家，失败 1 家'));
    await clickAtBothSizes(inDialog(page, '确认批量批准'));
    await result;
    await clickAtBothSizes(page.getByRole('button', { name: '数据看板' }).first());
  });

  await test.step('take over a company manually, which removes it from the board', async () => {
    await clickAtBothSizes(page.getByRole('button', { name: '触达工作台' }).first());
    await search(page, 'Puertoluz Suministros');
    const other = card(page, 'Puertoluz Suministros S.L.');
    await clickAtBothSizes(other.getByRole('button', { name: '人工接管' }));
    await clickAtBothSizes(inDialog(page, '确认移动'));
    await expect(page.getByText('已转为人工接管')).toBeVisible();
    await expect(other).toHaveCount(0);
  });
});

test('another press of Enter after an approval does not send the mail', async ({ client }) => {
  const page = await client.open('/outreach?agentId=21', 'complete');
  const company = card(page, 'Solnaciente Mayorista S.L.');
  await company.getByRole('button', { name: '批准', exact: true }).first().press('Enter');
  await expect(company.getByRole('button', { name: '立即发送', exact: true })).toBeVisible();
  await expect(company.getByRole('button', { name: /^发送邮件/ }).first()).toBeFocused();
});

test('switching tabs or pages does not move the clicked button', async ({ client }) => {
  const page = await client.open('/outreach?agentId=21', 'complete');
  await card(page, 'Westmere Supply Inc.').waitFor();
  const topOf = async (name: RegExp | string, role: 'tab' | 'button') =>
    Math.round((await page.getByRole(role, { name }).boundingBox())?.y ?? 0);
  const next = page.getByRole('button', { name: '下一页' });
  let pager = 0;
  // Cards grow when they scroll into view.
  await retry(page, async (soon) => {
    await next.scrollIntoViewIfNeeded();
    pager = await topOf('下一页', 'button');
    await page.waitForTimeout(1000);
    expect(await topOf('下一页', 'button')).toBe(pager);
    await soon(next).toBeInViewport();
  });
  await next.click();
  await expect(card(page, 'Westmere Supply Inc.')).toHaveCount(0);
  await expect.poll(() => topOf('下一页', 'button')).toBe(pager);

  const tab = await topOf(/^暂停/, 'tab');
  await page.getByRole('tab', { name: /^暂停/ }).click();
  await expect(page.getByRole('tab', { name: /^暂停/, selected: true })).toBeVisible();
  await expect(page.getByRole('article').first()).toBeVisible();
  expect(await topOf(/^暂停/, 'tab')).toBe(tab);
});

test('search results do not close an open mail or interrupt typing', async ({ client }) => {
  const page = await client.open('/outreach?agentId=21', 'complete');
  const company = card(page, 'Puertoluz Suministros S.L.');
  const subject = company.getByRole('textbox', { name: '邮件主题' });
  const others = card(page, 'Westmere Supply Inc.');
  const searchUrl = /\/outreach\/workbench\?.*search=/;
  const held: Route[] = [];
  await page.route(searchUrl, (route) => void held.push(route));
  const mail = company.getByRole('button', { name: /发送邮件 展开详情/ }).first();
  await mail.click({ position: { x: 12, y: 12 } });
  await search(page, 'Puertoluz');
  await expect.poll(() => held.length).toBeGreaterThan(0);
  await subject.fill('Samples ');
  await Promise.all(held.map((route) => route.continue()));
  await page.unroute(searchUrl);
  await expect(others).toHaveCount(0);
  await page.keyboard.type('for spring');
  await expect(subject).toHaveValue('Samples for spring');

  // The edited mail also stays when its company does not match.
  await search(page, 'Westmere');
  await subject.focus();
  await expect(others).toBeVisible();
  await expect(subject).toBeFocused();
});

test('selecting "立即发送" does not move "取消"', async ({ client }) => {
  const page = await client.open('/outreach', 'complete');
  const box = page.getByRole('checkbox', { name: '立即发送' }).first();
  const row = page
    .locator('article section')
    .filter({ has: page.getByRole('checkbox', { name: '立即发送' }) });
  const leftOf = async () =>
    Math.round((await row.first().getByRole('button', { name: '取消' }).boundingBox())?.x ?? 0);
  await box.waitFor();
  const left = await leftOf();
  await box.check();
  await expect(page.getByRole('button', { name: '批准并立即发' })).toBeVisible();
  expect(await leftOf()).toBe(left);
});

test('in a small window the "select all" checkbox does not move when clicked', async ({ client }) => {
  const page = await client.open('/outreach', 'complete');
  await page.setViewportSize({ width: 800, height: 600 });
  await page.getByRole('button', { name: '去处理' }).click();
  const all = page.getByRole('checkbox', { name: '全选' });
  const scroller = page.locator('[data-workbench-scroller]');
  const topOf = async () => Math.round((await all.boundingBox())?.y ?? 0);
  let top = 0;
  // Wait until the page has finished scrolling to the list.
  await retry(page, async (soon) => {
    await soon(page.getByRole('article').first()).toBeInViewport();
    await soon(scroller).not.toHaveJSProperty('scrollTop', 0);
    top = await topOf();
    await page.waitForTimeout(500);
    expect(await topOf()).toBe(top);
  });
  await all.click();
  await expect(page.getByText('已选 28/28')).toBeVisible();
  expect(await topOf()).toBe(top);
});
