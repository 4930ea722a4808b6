import { changeUser } from './change-user';
import { expect, test } from './client';
import { retryUntilVisible } from './retries';
import { atBothSizes, clickAtBothSizes } from './window-sizes';

const PATH = '/wiki/产品/LED 筒灯.md';
const LONG = '商场与展厅，层高 3 米以上。';
const SHORT = '商场与展厅。';

test('edits a page by chat and restores it; drafts and highlights are kept per page and user', async ({
  client,
}) => {
  const route = `/knowledge-base/wiki?path=${encodeURIComponent(PATH)}`;
  const page = await client.open(route, 'complete');
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
  const article = page.locator('#article-body');
  const request = page.getByRole('textbox', { name: '修改需求' });
  const conversation = page.getByRole('log', { name: '对话' });
  const passage = article.getByText(LONG, { exact: true });
  const marks = () => page.evaluate(() => [...(CSS.highlights.get('vostrel-edit-quote') ?? [])].map(String));

  /** Quotes the passage and has it shortened, which must not scroll the page. */
  const shortenPassage = async () => {
    await retryUntilVisible(button('引用到对话'), () => passage.click({ clickCount: 3 }));
    await button('引用到对话').click();
    await expect(request).toBeFocused();
    await page.keyboard.type('把这段改短，先问我');
    // Sending is disabled while the conversation is loading.
    await retryUntilVisible(page.getByRole('radio', { name: /一句话/ }), () => request.press('Enter'));
    await page.getByRole('radio', { name: /一句话/ }).click();
    await button('数字').click();
    const heading = article.getByRole('heading', { name: 'LD-260' });
    const placeOf = () => heading.evaluate((element) => Math.round(element.getBoundingClientRect().top));
    const place = await placeOf();
    await button('提交回答').click();
    await expect(article.getByText(SHORT, { exact: true })).toBeVisible();
    expect(await placeOf()).toBe(place);
    await button(/^展开.*的内容变化$/)
      .last()
      .click();
    await expect(conversation.getByText(LONG)).not.toHaveCount(0);
  };

  await page.setViewportSize({ width: 1400, height: 640 });
  await shortenPassage();

  await clickAtBothSizes(button('版本历史'));
  await clickAtBothSizes(button('回退到此版本').first());
  await clickAtBothSizes(button('确认恢复'));
  const history = page.getByRole('dialog', { name: '文件版本历史' });
  await atBothSizes(page, () => expect(history.getByText('当前版本').first()).toBeVisible());
  await page.keyboard.press('Escape');
  await expect(history).toBeHidden();
  await atBothSizes(page, () => expect(passage).toBeVisible());

  // Keep the text away from the edges, where dragging would scroll and extend the selection.
  await passage.evaluate((text) => text.scrollIntoView({ block: 'center', behavior: 'instant' }));
  await retryUntilVisible(button('仅高亮'), async () => {
    const { x, y, height } = (await passage.boundingBox())!;
    await page.mouse.move(x + 1, y + height / 2);
    await page.mouse.down();
    await page.mouse.move(x + 60, y + height / 2, { steps: 4 });
    await page.mouse.up();
  });
  await clickAtBothSizes(button('仅高亮'));
  const [marked = ''] = await marks();
  expect(LONG.startsWith(marked) && marked !== '').toBe(true);

  // Restoring a version requires a new conversation. An edit continues while another document is open.
  await clickAtBothSizes(button('新对话'));
  await atBothSizes(page, () => expect(button('把第二章改成三句话。')).toBeVisible());
  await request.fill('把第一段改短');
  await request.press('Enter');
  await expect(request).toHaveValue('');
  await request.fill('还没有说完');
  await page.goto(`${client.world}/#/knowledge-base/deliverables?slug=company-profile`);
  await atBothSizes(page, () => expect(page.getByRole('heading', { name: /修改公司画像/ })).toBeVisible());
  await expect(request).toHaveValue('');
  await expect(conversation.getByText('把第一段改短')).toHaveCount(0);
  await page.goto(`${client.world}/#/knowledge-base/builds`);
  await atBothSizes(page, () => expect(page.getByText(/^对话修改了/).first()).toBeVisible());
  await page.goto(`${client.world}/#/knowledge-base/files`);
  await atBothSizes(page, () => expect(page.getByText('LED 筒灯.md').first()).toBeVisible());
  await page.goto(`${client.world}/#${route}`);
  await clickAtBothSizes(button('和澜策一起改'));
  await expect(conversation.getByText('把第一段改短')).toBeVisible();
  await expect(request).toHaveValue('还没有说完');
  await atBothSizes(page, () => expect(article.getByText('10 W，900 lm。', { exact: true })).toBeVisible());
  await page.reload();
  await expect.poll(marks).toEqual([marked]);
  await page.setViewportSize({ width: 800, height: 640 });
  await shortenPassage();
  // The editing panel has collapsed the sidebar.
  await button('展开侧边栏').last().click();

  await changeUser(page, client.world, '13800000003');
  await page.goto(`${client.world}/#${route}`);
  await clickAtBothSizes(button('和澜策一起改'));
  await expect(request).toHaveValue('');
  await expect(conversation.getByText('把第一段改短')).toHaveCount(0);
  expect(await marks()).toEqual([]);
});
