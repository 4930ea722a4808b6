import { expect, test } from './client';

const remote = (name: string) => `http://sender.example/${name}`;

test('a received mail loads nothing from its sender before the user agrees', async ({ client }) => {
  const page = await client.open('/terms', 'complete');
  const loaded: string[] = [];
  await page.route('http://sender.example/**', (route) => {
    loaded.push(route.request().url());
    return route.abort();
  });
  // Browsers do not reveal the parts of a shorthand with a variable.
  const body_html = `<p style="background: url(${remote('background')}) var(--none,)">Hello</p>
    <ul><li style="list-style: url(${remote('list')}) var(--none,)">1</li></ul>
    <p style="border: 9px solid; border-image: image-set('${remote('border')}' 1x) 30 var(--none,)">2</p>
    <img srcset="cid:1 0.1x, ${remote('srcset')} 1x">`;
  await page.route(/\/email\/messages\/\d+\?/, async (route) => {
    const response = await route.fetch();
    const { data } = await response.json();
    await route.fulfill({ response, json: { data: { ...data, body_html } } });
  });
  await page.goto(`${client.world}/#/email`);
  await page.getByText('Anna Kowalska').first().click();
  await expect(page.getByText('Hello', { exact: true })).toBeVisible();
  expect(loaded).toEqual([]);
  await page.getByRole('button', { name: '显示图片' }).click();
  await expect.poll(() => loaded.toSorted()).toEqual(['background', 'border', 'list', 'srcset'].map(remote));
});
