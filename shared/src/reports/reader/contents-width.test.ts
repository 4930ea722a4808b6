import { expect, test } from 'vitest';
import { clampTocWidth, PAGE_TOC_CLAMP, resolveFileReportTocMode, SIDEBAR_TOC_CLAMP } from './contents-width';

test('shows the table of contents beside the text only where both fit', () => {
  const modes = [699, 700].map((width) => resolveFileReportTocMode(width));
  const beside = [649, 650].map((width) => resolveFileReportTocMode(width, 'sidebar'));
  expect([...modes, ...beside, resolveFileReportTocMode(900, 'page', 0)]).toEqual([
    'rail',
    'full',
    'rail',
    'full',
    'hidden',
  ]);
  const page = [[208, 700], [480, 700], [480, 848], [999, 1200], [10, 1200]] as const; // prettier-ignore
  expect(page.map(([wanted, width]) => clampTocWidth(wanted, width, PAGE_TOC_CLAMP))).toEqual([
    208, 332, 480, 480, 176,
  ]);
  expect([650, 400].map((width) => clampTocWidth(999, width, SIDEBAR_TOC_CLAMP))).toEqual([240, 136]);
});
