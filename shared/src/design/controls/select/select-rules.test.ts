/*
 * Checks the pure rules behind the selects without rendering anything: search, order of selection,
 * custom entries, placeholder texts and type-ahead.
 */
import { describe, expect, it } from 'vitest';
import { formatCustomInputPlaceholder } from './custom-input-placeholder';
import { addCustomEntry, toggleAll, toggleValue } from './multi-selection';
import { filterOptions } from './select-option';
import { findTypedOption, getPinyinInitials } from './type-ahead';

const FRUIT = ['Apple', 'Grape', 'Pear'].map((value) => ({ value, label: value }));

it('searches labels and values, ignoring case and accents', () => {
  // The query becomes `ap`, which occurs inside Grape as well but not in Pear.
  expect(filterOptions(FRUIT, '  aP ').map((option) => option.value)).toEqual(['Apple', 'Grape']);
  // Matches through the value, as the label has no Latin letters.
  expect(filterOptions([{ value: 'DE', label: '德国' }], 'de')).toHaveLength(1);
  expect(filterOptions(FRUIT, ' ')).toHaveLength(3);
  // The letter ł has no Unicode decomposition, so stripping accents alone would not turn it into
  // l.
  expect(filterOptions([{ value: '7', label: 'Wisła Handel' }], 'wisla')).toHaveLength(1);
});

it('keeps the order of selection; "select all" does not change hidden and custom values', () => {
  expect(toggleValue(['b', 'a'], 'c')).toEqual(['b', 'a', 'c']);
  // Deselecting removes every occurrence of a repeated value.
  expect(toggleValue(['b', 'a', 'b'], 'b')).toEqual(['a']);
  const listed = ['Apple', 'Grape'];
  // Grape keeps its place and only Apple is appended.
  const all = toggleAll(['自填', 'Grape'], listed);
  expect(all).toEqual(['自填', 'Grape', 'Apple']);
  // Both listed values are selected now, so the same call removes them and leaves the custom one.
  expect(toggleAll(all, listed)).toEqual(['自填']);
});

it('adds a custom entry once, trimmed', () => {
  expect(addCustomEntry(['a'], ' 采购总监 ')).toEqual(['a', '采购总监']);
  expect(addCustomEntry(['a'], ' a ')).toBeNull();
  expect(addCustomEntry([], '  ')).toBeNull();
});

describe('formatCustomInputPlaceholder', () => {
  // Covers a present hint, the older wording, trailing punctuation, and texts that are empty
  // without it.
  it.each([
    ['输入自定义职位，回车确认', '输入自定义职位，回车确认'],
    [' 输入职位，回车添加 ', '输入职位，回车确认'],
    ['输入职位，', '输入职位，回车确认'],
    ['输入职位。… ', '输入职位，回车确认'],
    ['', '输入自定义项，回车确认'],
    [' ，。… ', '输入自定义项，回车确认'],
    [undefined, '输入自定义项，回车确认'],
  ])('%s → %s', (text, placeholder) => {
    expect(formatCustomInputPlaceholder(text)).toBe(placeholder);
  });
});

it('finds options by their first letters and by pinyin initials', () => {
  expect(getPinyinInitials('阿根廷 USA 中国香港')).toBe('agt usa zgxg');
  const labels = ['德国', '丹麦', '法国', 'Denmark', '荷兰'];
  expect(findTypedOption(labels, 'd', -1)).toBe(0);
  // A single letter moves on from the current option, so repeating it steps through the matches.
  expect(findTypedOption(labels, 'd', 0)).toBe(1);
  // A longer query may stay on the current option.
  expect(findTypedOption(labels, 'dm', 1)).toBe(1);
  // Skips 德国, whose initials are `dg`, and finds Denmark regardless of case.
  expect(findTypedOption(labels, 'DE', 1)).toBe(3);
  expect(findTypedOption(labels, 'hl', 0)).toBe(4);
  expect(findTypedOption(labels, 'x', 0)).toBe(-1);
});
