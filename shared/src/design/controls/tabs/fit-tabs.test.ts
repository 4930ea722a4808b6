import { expect, test } from 'vitest';
import { fitTabs } from './fit-tabs';

const keys = (list: { key: string }[]) => list.map(({ key }) => key).join('');
const tabs = [{ key: 'a', pinned: true }, { key: 'b' }, { key: 'c' }, { key: 'd' }];

test.each([
  ['while the width is unknown', 0, 'c', 'acbd', ''],
  ['with space for all', 680, 'c', 'acbd', ''],
  ['with space for two and the menu button', 500, 'd', 'ad', 'bc'],
  ['with space for none', 60, 'd', 'd', 'abc'],
])(
  '%s, the active tab is visible and all others are in the menu or visible',
  (_, width, active, visible, hidden) => {
    const fitted = fitTabs(tabs, active, width);
    expect([keys(fitted.visible), keys(fitted.hidden)]).toEqual([visible, hidden]);
  },
);
