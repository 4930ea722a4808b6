import { expect, it } from 'vitest';
import {
  evaluatePoolEmailGate,
  poolEmailGateHint,
  poolEmailSelectionBlock,
  summarizePoolEmailGate,
} from './pool-gate';

const NO_CONTACT = '没有关键联系人';
const NO_ADDRESS = '关键联系人没有邮箱';

it.each([
  [[{ email: ' a@b.c ' }], null, undefined],
  [{ email: 'a@b.c' }, null, undefined],
  [[], ['-', 'info@b.c'], undefined],
  [[{ name: 'Ann', email: '-' }, { has_email: true }], ['-', ''], NO_ADDRESS],
  [[null, ['a@b.c'], 'Ann'], 'info@b.c', NO_CONTACT],
  [5, undefined, NO_CONTACT],
])('contacts %j and addresses %j: %s', (people, addresses, block) =>
  expect(poolEmailSelectionBlock(people, addresses)).toBe(block),
);

it('reports the number of blocked companies by reason', () => {
  const [ok, noContact, noAddress] = [[{ email: 'a@b.c' }], [], [{}]].map((people) =>
    evaluatePoolEmailGate(people, []),
  );
  const hint = (...results: (typeof ok)[]) =>
    poolEmailGateHint(summarizePoolEmailGate(results.filter((result) => result !== undefined)));
  expect(hint(ok, noAddress, noContact, noAddress)).toBe(
    '2 家关键联系人没有邮箱（含未解锁），1 家没有关键联系人，不可加入',
  );
  expect(hint(noContact)).toBe('1 家没有关键联系人，不可加入');
  expect(hint(ok)).toBeUndefined();
});
