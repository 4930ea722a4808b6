import { useLayoutEffect, useRef, useState } from 'react';
import { useOnLayout } from '@/design/controls/layout-event';
import { useIsPhone, useScreenFlag } from '@/design/theme';
import { useStableRecord } from '@/platform/stable';
import { isShortViewport, listLayout } from './layout';
import type { CompanyCardListProps } from './props';

/** Measures the list; attach `box` to its outermost element. */
export function useListLayout(props: CompanyCardListProps) {
  const box = useRef<HTMLDivElement>(null);
  const [width, setWidth] = useState(0);
  const [isMeasured, setIsMeasured] = useState(false);
  useLayoutEffect(() => {
    setWidth(box.current?.offsetWidth ?? 0);
    setIsMeasured(true);
  }, []);
  useOnLayout(box, ({ nativeEvent: { layout } }) => {
    if (layout.width > 0) setWidth(Math.round(layout.width));
  });
  const isPhone = useIsPhone();
  const isLow = useScreenFlag(isShortViewport);
  const layout = useStableRecord(listLayout(props, { isPhone, width, isShortViewport: isLow }));
  return {
    box,
    width,
    layout,
    /** Rows are rendered after measuring, so that their layout is computed once. */
    isMeasured,
  };
}
