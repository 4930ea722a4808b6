/*
 * Checks that the range extractor adds the rows of a text selection to those near the viewport,
 * and drops them once the selection is gone.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, test } from 'vitest';
import { useRenderedRows } from './use-rendered-rows';

const select = (change: (selection: Selection) => void) =>
  act(() => {
    change(getSelection()!);
    document.dispatchEvent(new Event('selectionchange'));
  });

test('keeps rows with selected text rendered while the user scrolls', () => {
  const box = document.createElement('div');
  box.innerHTML = [3, 4, 5, 6].map((row) => `<div data-index="${row}"><p>${row}</p></div>`).join('');
  document.body.append(box);
  const { result } = renderHook(() => useRenderedRows({ current: box }));
  // Rows 20 to 21 with an overscan of 1 give 19 to 22.
  const drawn = () => result.current({ startIndex: 20, endIndex: 21, overscan: 1, count: 100 });
  // From bottom to top, like a selection made while scrolling up.
  select((selection) => selection.setBaseAndExtent(box.children[3]!, 0, box.children[1]!.firstChild!, 0));
  // The selection runs from row 6 up to row 4, so row 5 between them is included and 3 is not.
  expect(drawn()).toEqual([4, 5, 6, 19, 20, 21, 22]);
  select((selection) => selection.removeAllRanges());
  expect(drawn()).toEqual([19, 20, 21, 22]);
});
