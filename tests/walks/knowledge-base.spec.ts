import { mkdir, writeFile } from 'node:fs/promises';
import { changeUser } from './change-user';
import { expect, test } from './client';
import { failEveryFifthRequest, retry, retryUntilVisible } from './retries';

const MINUTE = 60_000;
const TOO_LARGE = 26 * 1024 * 1024;

for (const [how, isBroken] of [
  ['', false],
  [', with every fifth request failing', true],
] as const)
  test(`builds, extends and rebuilds a knowledge base${how}`, async ({ client }, info) => {
    const page = await client.open('/knowledge-base', 'newcomer');
    // `build-gift` is excluded because the client retries it only after several minutes.
    if (isBroken) await failEveryFifthRequest(page, /\/web\/kb\/(?!build-gift)/);
    const later = (advance: number) =>
      page.request.post(`${client.world}/standin/clock`, { data: { advance } });
    const button = (name: string | RegExp) => page.getByRole('button', { name });
    const dialog = (name: string) => page.getByRole('dialog', { name });
    const running = button(/^正在整理 ·/);
    const finished = page.getByText('3 / 3 已生成');

    const field = page.getByRole('textbox', { name: '你们的官网（必填）' });
    const begin = async () => {
      if (await button('重试').isVisible()) await button('重试').click();
      if (!(await field.isVisible())) return;
      await field.fill('acme.example');
      await field.press('Enter');
    };
    await expect(field.or(button('重试'))).toBeVisible();
    await retryUntilVisible(dialog('整理进度'), begin);
    await later(15_000);
    await page.reload();
    // The progress is shown before the service accepts the build, which may have failed.
    await retryUntilVisible(running, begin);
    // The service may accept the build only after the clock has moved.
    await retryUntilVisible(finished, () => later(MINUTE));
    await expect(page.getByRole('heading', { name: 'Acme' })).toBeVisible();
    // The first knowledge base is rewarded with a membership.
    await expect(button(/ 350 /)).toBeVisible();
    await expect(page.getByText('送会员')).toHaveCount(0);

    await button('补充资料/网站').click();
    const ticked = page.getByRole('checkbox', { name: '取消勾选 confirm.example' });
    await retryUntilVisible(dialog('确认是同一家公司吗'), async () => {
      if (!(await dialog('添加来源站点').isVisible())) await button('添加来源站点').click();
      await page.getByRole('textbox', { name: '站点网址' }).fill('confirm.example');
      await page.getByTestId('kb-add-site-submit').click();
    });
    await retryUntilVisible(ticked, async () => {
      if (await button('确认添加').isVisible()) return button('确认添加').click();
      if (await button('重试').isVisible()) return button('重试').click();
    });

    const folder = info.outputPath('资料');
    await mkdir(folder);
    await writeFile(`${folder}/条款${'及附件说明'.repeat(12)}.txt`, 'Our MOQ is 250');
    await writeFile(`${folder}/画册.pdf`, Buffer.alloc(TOO_LARGE));
    await page.getByRole('radio', { name: '上传资料' }).click();
    const choosing = page.waitForEvent('filechooser');
    await button('选择文件夹').click();
    await (await choosing).setFiles(folder);
    await expect(page.getByText('资料/画册.pdf 超过 25MB 上限，已拒绝')).toBeVisible();
    await expect(button('移除这个冲突项')).toBeInViewport();
    await button('移除这个冲突项').click();
    await retryUntilVisible(running, () => button('开始补充').click());
    await later(MINUTE);
    await retryUntilVisible(finished, () => later(MINUTE));
    await expect(page.getByRole('button', { name: '上传资料' })).toBeVisible();

    await button('重新构建').click();
    await page.getByRole('textbox', { name: '要重新构建的官网' }).fill('acme.example');
    // The dialog closes only when the service has accepted the build.
    await retry(page, async (soon) => {
      if (await button('开始重新构建').isVisible()) await button('开始重新构建').click();
      await soon(dialog('重新建立企业档案')).toHaveCount(0);
    });
    await later(MINUTE);
    // Returning to the overview reloads the status.
    await retryUntilVisible(button('重新构建次数已用完'), async () => {
      await button('企业档案 · 业务档案').click();
      await button('企业档案 · 概览').click();
    });

    await changeUser(page, client.world, '13800000004');
    await page.goto(`${client.world}/#/knowledge-base`);
    await retryUntilVisible(page.getByText('1 / 3 已生成'), async () => button('重试').click());
    await expect(page.getByText(/acme/i)).toHaveCount(0);
    expect(await page.evaluate(() => JSON.stringify([localStorage, sessionStorage]))).not.toMatch(/acme/i);
  });
