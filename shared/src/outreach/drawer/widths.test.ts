import { expect, it } from 'vitest';
import {
  CONFIG_DRAWER,
  drawerWidth,
  PROSPECT_DRAWER,
  readStoredSidebarWidth,
  writeStoredSidebarWidth,
} from './widths';

it.each([
  [CONFIG_DRAWER, 1400, 12, 460, 860, 784],
  [CONFIG_DRAWER, 1000, 12, 439, 702, 560],
  [CONFIG_DRAWER, 2000, 12, 460, 860, 860],
  [CONFIG_DRAWER, 700, 8, 340, 684, 460],
  [PROSPECT_DRAWER, 1000, 12, 320, 560, 400],
  [PROSPECT_DRAWER, 1000, undefined, 320, 449, 400],
])(
  '%o in an area of %i with inset %s is %i to %i wide, initially %i',
  (widths, containerWidth, inset, ...sizes) => {
    const area = { containerWidth, ...(inset === undefined ? {} : { overlay: true, inset }) };
    const { min, max } = widths.limits(area);
    expect([min, max, drawerWidth(widths, area, null)]).toEqual(sizes);
  },
);

it('clamps a stored width to the limits and ignores invalid ones', () => {
  const area = { containerWidth: 700, overlay: true, inset: 8 };
  writeStoredSidebarWidth(CONFIG_DRAWER.storageKey, 1000.4);
  expect(localStorage.getItem(CONFIG_DRAWER.storageKey)).toBe('1000');
  expect(drawerWidth(CONFIG_DRAWER, area, null)).toBe(684);
  for (const text of ['abc', '0', '-3']) {
    localStorage.setItem(CONFIG_DRAWER.storageKey, text);
    expect(readStoredSidebarWidth(CONFIG_DRAWER.storageKey)).toBeNull();
  }
});
