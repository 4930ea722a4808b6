/*
 * Gallery states for the range calendar: empty, half-picked, complete, limited and embedded.
 */
import { useState } from 'react';
import type { GalleryEntry } from '@/design/gallery-entry';
import { GeneralDateRangeCalendar, type GeneralDateRangeCalendarProps } from './GeneralDateRangeCalendar';

/**
 * The range is spread after the other props, so the state is what the calendar shows. The start
 * and end props only set its first value.
 */
function Live({ start = '', end = '', ...rest }: Partial<GeneralDateRangeCalendarProps>) {
  const [range, setRange] = useState({ start, end });
  return <GeneralDateRangeCalendar {...rest} {...range} onChange={setRange} />;
}
/**
 * Empty handlers are enough to make the cancel and confirm buttons appear.
 */
const buttons = { onCancel: () => {}, onConfirm: () => {} };

const gallery: GalleryEntry = {
  title: '日期范围',
  states: {
    未选: () => <Live {...buttons} />,
    只有开始: () => <Live {...buttons} start="2026-03-09" />,
    已选: () => <Live {...buttons} start="2026-03-05" end="2026-03-18" />,
    同一天: () => <Live {...buttons} start="2026-03-09" end="2026-03-09" />,
    有上下限: () => <Live {...buttons} initialMonth="2026-03" min="2026-03-05" max="2026-03-24" />,
    嵌入: () => <Live variant="inline" showFooter={false} start="2026-02-26" end="2026-03-10" />,
  },
};
export default gallery;
