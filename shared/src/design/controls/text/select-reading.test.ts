import { fireEvent } from '@testing-library/react';
import { expect, test } from 'vitest';
import { selectReadingAlone } from './select-reading';

/** Presses the text, then Ctrl+A; false when that was seen to. */
const all = (place: Element) => {
  getSelection()?.collapse(place.firstChild, 0);
  return fireEvent.keyDown(place, { key: 'a', ctrlKey: true });
};

test('Ctrl+A takes the text that was pressed last, not what stands beside it nor what belongs to a field', () => {
  selectReadingAlone();
  document.body.innerHTML = '<p>对话</p><div data-reading><p>报告</p><p>结论</p></div><input>';
  const [beside, report] = document.querySelectorAll('p');
  expect(all(report!)).toBe(false);
  expect(String(getSelection())).toBe('报告结论');
  expect(all(beside!)).toBe(true);
  getSelection()?.collapse(report!.firstChild, 0);
  expect(fireEvent.keyDown(document.querySelector('input')!, { key: 'a', ctrlKey: true })).toBe(true);
});
