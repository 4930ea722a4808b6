/** Sizes in px, as in `tag-bar.module.css`. */
const ROW_GAP = 8;
const DIVIDER_WIDTH = 1;
const ROW_PADDING_H = 12;
/** Estimates for unmeasured parts. */
const FALLBACK_CHIP = 72;
const FALLBACK_MORE = 36;
const FALLBACK_MANAGE = 120;
const FALLBACK_LEADING = 200;

export interface TagBarWidths {
  bar: number;
  /** What the parent shows before the tags, if anything. */
  leading?: number | undefined;
  /** The chip for all prospects. */
  all: number;
  /** In display order. */
  system: readonly number[];
  custom: readonly number[];
  /** The button that opens the tags that do not fit. */
  more: number;
  /** The button to manage tags, if shown. */
  manage?: number | undefined;
}

const chipWidth = (measured: number): number => measured || FALLBACK_CHIP;
const sum = (widths: readonly number[]): number => widths.reduce((total, width) => total + width, 0);

/** Returns how many tags of each kind fit into the bar. While its width is unknown, all of them do. */
export function fitTagBar(widths: TagBarWidths): { system: number; custom: number } {
  const { bar, leading, all, system, custom, more, manage } = widths;
  const needed = (systemCount: number, customCount: number, hasMore: boolean): number => {
    const parts = [
      ...(leading === undefined ? [] : [leading || FALLBACK_LEADING, DIVIDER_WIDTH]),
      chipWidth(all),
      ...system.slice(0, systemCount).map(chipWidth),
      ...(systemCount && customCount ? [DIVIDER_WIDTH] : []),
      // Without custom tags, 0 keeps their gap free.
      ...(customCount ? custom.slice(0, customCount).map(chipWidth) : [0]),
      ...(hasMore ? [more || FALLBACK_MORE] : []),
      ...(manage === undefined ? [] : [DIVIDER_WIDTH, manage || FALLBACK_MANAGE]),
    ];
    return 2 * ROW_PADDING_H + sum(parts) + ROW_GAP * (parts.length - 1);
  };
  if (bar <= 0 || needed(system.length, custom.length, false) <= bar)
    return { system: system.length, custom: custom.length };
  const fitting = { system: 0, custom: 0 };
  while (fitting.system < system.length && needed(fitting.system + 1, 0, true) <= bar) fitting.system++;
  while (fitting.custom < custom.length && needed(fitting.system, fitting.custom + 1, true) <= bar)
    fitting.custom++;
  return fitting;
}
