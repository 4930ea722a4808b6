/*
 * Tests the cost estimate for a number of companies and the confirmation texts that are chosen by
 * its mode. Results are matched partially, so a case lists only the fields it is about. The last
 * test passes the mode of an estimate on to the texts, as the two functions are meant to work
 * together.
 */
import { expect, it } from 'vitest';
import { estimateBilling, resolveBillingConfirmPresentation } from './billing';

/**
 * The table replaces `free_remaining` in its cases. `point_price` matters only where the given
 * price is 0 or null.
 */
const quota = {
  free_remaining: 0,
  free_total: 5,
  point_price: 10,
  expire_at: null,
  next_expire_at: null,
  is_enterprise: false,
};

// Count and price are rounded down before they are multiplied: 2.7 companies at 12.5 cost 2 × 12 =
// 24 points, not 33.
it.each([
  [
    'only free checks',
    3,
    5,
    10,
    { mode: 'free', freeCount: 3, text: '本次将消耗 3 次免费背调次数（剩余 5 次）' },
  ],
  [
    'only paid checks',
    3,
    0,
    10,
    { mode: 'paid', points: 30, text: '免费次数已用完，本次消耗 30 小鱼干（10 小鱼干/次）' },
  ],
  [
    'free checks first, then paid ones',
    7,
    2,
    10,
    { mode: 'mixed', points: 50, text: '先用 2 次免费次数，另需 5 次 × 10 小鱼干 = 50 小鱼干' },
  ],
  ['numbers rounded down', 2.7, 0, 12.5, { paidCount: 2, points: 24 }],
  ['no companies', -1, 5, 10, { mode: 'free', freeCount: 0, text: '本次不消耗额度' }],
  ["the quota's price instead of zero", 1, 0, 0, { points: 10 }],
  ["the quota's price instead of none", 1, 0, null, { points: 10 }],
])('estimates %s', (_, count, free_remaining, price, expected) =>
  expect(estimateBilling(count, { ...quota, free_remaining }, price)).toMatchObject(expected),
);

it('distinguishes enterprise users, who are not charged, from an unknown quota', () => {
  const enterprise = estimateBilling(3, { ...quota, is_enterprise: true }, 10);
  expect(enterprise).toMatchObject({ mode: 'enterprise', points: 0, text: '' });
  expect(resolveBillingConfirmPresentation('确认消耗', enterprise.mode)).toMatchObject({
    title: '确认背调名单',
    showConsumption: false,
  });
  // Only the home title is exchanged for enterprise users; another title is kept as it was passed.
  expect(resolveBillingConfirmPresentation('确认这批公司', enterprise.mode).title).toBe('确认这批公司');

  // Zero points do not mean free here: without a quota the costs stay visible, unlike for
  // enterprise users.
  const unknown = estimateBilling(3, null, 10);
  expect(unknown).toMatchObject({ mode: 'unknown', points: 0 });
  expect(resolveBillingConfirmPresentation('确认消耗', unknown.mode)).toMatchObject({
    title: '确认消耗',
    showConsumption: true,
  });
});
