import { expect, test } from 'vitest';
import { fitTabs } from './fit-tabs';

const keys = (list: { key: string }[]) => list.map(({ key }) => key).join('');
const tabs = [{ key: 'a', pinned: true }, { key: 'b' }, { key: 'c' }, { key: 'd' }];

test.each([
  ['while the width is unknown', 0, 'c', 'acbd', ''],
  ['with room for all', 680, 'c', 'acbd', ''],
  ['with room for two beside the button', 500, 'd', 'ad', 'bc'],
  ['with room for none', 60, 'd', 'd', 'abc'],
])('%s the active tab is in view and every other one can be reached', (_, width, active, visible, hidden) => {
  const fitted = fitTabs(tabs, active, width);
  expect([keys(fitted.visible), keys(fitted.hidden)]).toEqual([visible, hidden]);
});
