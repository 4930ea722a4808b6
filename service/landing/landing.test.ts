import { expect, test } from 'vitest';
import { requestAs } from '../ask';
import { createService } from '../core/service';

test('a guest can open every example except the withdrawn one', async () => {
  const guest = requestAs(createService());
  const { data } = await (
    await guest('GET', `/content/explore/items?tag=${encodeURIComponent('案例')}`)
  ).json();
  const titles = await Promise.all(
    (data as { title: string; share_url: string }[]).map(async ({ title, share_url }) => {
      const hash = encodeURIComponent(new URL(share_url).searchParams.get('sharing_hash') ?? '');
      const response = await guest('GET', `/sharing?hash=${hash}`);
      return response.ok && (await response.json()).messages.data.length > 1 ? title : null;
    }),
  );
  expect(titles.filter(Boolean)).toHaveLength(6);
  expect(titles.at(-1)).toBeNull();
});

test('a claimed gift is in the balance at once and cannot be claimed again', async () => {
  const ask = requestAs(createService(), 'nopoints');
  const balance = async () => (await (await ask('GET', '/users/u-nopoints/points')).json()) as unknown;
  const before = JSON.stringify(await balance());
  expect(await (await ask('POST', '/member-claim')).json()).toEqual({ data: { points: 300 } });
  expect(JSON.stringify(await balance())).not.toBe(before);
  expect((await (await ask('GET', '/member-claim/status')).json()).data).toEqual({ claimable: false });
  const again = await ask('POST', '/member-claim');
  expect([again.status, (await again.json()).error]).toEqual([409, '礼包已经领取过了']);
});
