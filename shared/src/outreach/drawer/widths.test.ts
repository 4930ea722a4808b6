import { expect, it } from 'vitest';
import {
  CONFIG_DRAWER,
  drawerWidth,
  PROSPECT_DRAWER,
  readStoredSidebarWidth,
  writeStoredSidebarWidth,
} from './widths';

const above = (containerWidth: number, inset: number) => ({ containerWidth, overlay: true, inset });
const beside = (containerWidth: number) => ({ containerWidth });
it.each([
  { drawer: CONFIG_DRAWER, area: above(1400, 12), min: 460, max: 860, initial: 784 },
  { drawer: CONFIG_DRAWER, area: above(1000, 12), min: 439, max: 702, initial: 560 },
  { drawer: CONFIG_DRAWER, area: above(2000, 12), min: 460, max: 860, initial: 860 },
  { drawer: CONFIG_DRAWER, area: above(700, 8), min: 340, max: 684, initial: 460 },
  { drawer: PROSPECT_DRAWER, area: above(1000, 12), min: 320, max: 560, initial: 400 },
  { drawer: PROSPECT_DRAWER, area: beside(1000), min: 320, max: 449, initial: 400 },
])('$drawer.storageKey in $area is $min to $max wide, initially $initial', ({ drawer, area, ...sizes }) => {
  expect({ ...drawer.limits(area), initial: drawerWidth(drawer, area, null) }).toEqual(sizes);
});

it('clamps a stored width to the limits and ignores invalid ones', () => {
  const area = above(700, 8);
  writeStoredSidebarWidth(CONFIG_DRAWER.storageKey, 1000.4);
  expect(localStorage.getItem(CONFIG_DRAWER.storageKey)).toBe('1000');
  expect(drawerWidth(CONFIG_DRAWER, area, null)).toBe(684);
  for (const text of ['abc', '0', '-3']) {
    localStorage.setItem(CONFIG_DRAWER.storageKey, text);
    expect(readStoredSidebarWidth(CONFIG_DRAWER.storageKey)).toBeNull();
  }
});
