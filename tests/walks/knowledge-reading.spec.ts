import { expect, test } from './client';

test('opens a search result, expands its folder, navigates by chapter and moves through the pages in order', async ({
  client,
}) => {
  const page = await client.open('/knowledge-base/search', 'complete');
  await page.getByPlaceholder('例如：最小起订量是多少').fill('开孔 95 mm');
  await page
    .getByRole('group', { name: '搜索结果' })
    .getByRole('button', { name: /LED 筒灯/ })
    .click();
  await expect(page.getByRole('heading', { name: 'LED 筒灯' }).first()).toBeVisible();
  await expect(page.getByRole('button', { name: '档案页面 · LED 筒灯' })).toBeInViewport();

  // Use a low window, so that every chapter has to be scrolled to.
  await page.setViewportSize({ width: 1600, height: 480 });
  const entries = page.getByRole('navigation', { name: '本页目录' }).getByRole('button');
  const placeOf = (chapter: number) =>
    page.locator('#main-scroll').evaluate((box, at) => {
      const heading = box.querySelectorAll('#article-body :is(h2, h3)')[at];
      return Math.round(heading!.getBoundingClientRect().top - box.getBoundingClientRect().top);
    }, chapter);
  for (const chapter of [3, 1]) {
    await entries.nth(chapter).click();
    await expect(entries.nth(chapter)).toHaveAttribute('aria-current', 'true');
    await expect.poll(() => placeOf(chapter)).toBe(64);
  }

  for (const name of ['磁吸轨道灯', '产品选型']) {
    await page.getByRole('button', { name: `下一篇 ${name}` }).click();
    await expect(page.getByRole('button', { name: `档案页面 · ${name}` })).toHaveAttribute(
      'aria-current',
      'true',
    );
    await expect(page.locator('#article-body')).toHaveAttribute('data-page', new RegExp(name));
    // The focus moves to the start of the new page.
    await expect(page.getByRole('article')).toBeFocused();
  }
  for (const name of ['户外照明', '太阳能庭院灯', '充电露营灯', '壁灯', '目标市场'])
    await page.getByRole('button', { name: `下一篇 ${name}` }).click();
  // The sidebar scrolls no further than necessary: no other entry fits between this one and the button below.
  const boxOf = (name: string) => page.getByRole('button', { name }).boundingBox();
  const fits = async () => {
    const [entry, toTop] = [await boxOf('档案页面 · 目标市场'), await boxOf('回到导航顶部')];
    return Math.abs(toTop!.y - entry!.y - entry!.height) >= entry!.height;
  };
  await expect.poll(fits).toBe(false);
  await page.getByRole('link', { name: '理想客户画像' }).click();
  await expect(page).toHaveURL(/slug=ideal-customer-profile/);
});
