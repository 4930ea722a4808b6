import type { ScreenInfo } from '@/design/theme';

/** Where the manual form opens: beside the source options, below them, or (on phones) in their place. */
export type QuickStartLayout = 'split' | 'overlay' | 'stacked';

const QUICK_START_SPLIT_MIN_WIDTH = 1024;

export function resolveQuickStartLayout({
  isMobile,
  isMobileWeb,
  width,
}: Pick<ScreenInfo, 'isMobile' | 'isMobileWeb' | 'width'>): QuickStartLayout {
  if (isMobile || isMobileWeb) return 'stacked';
  return width > 0 && width < QUICK_START_SPLIT_MIN_WIDTH ? 'overlay' : 'split';
}

export function manualEntryLinkLabel(layout: QuickStartLayout, isFormShown: boolean): string {
  if (!isFormShown) return layout === 'split' ? '在右侧填写 ›' : '填写目标画像 ›';
  return { split: '右侧已展开 ›', overlay: '查看表单 ›', stacked: '表单在下方 ›' }[layout];
}

export const selectorCollapsesForManual = (layout: QuickStartLayout): boolean => layout !== 'split';
