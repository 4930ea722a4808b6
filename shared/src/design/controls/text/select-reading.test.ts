import { fireEvent } from '@testing-library/react';
import { expect, test } from 'vitest';
import { selectReadingAlone } from './select-reading';

/** Sets the caret into the element and presses Ctrl+A; returns false if the default action was prevented. */
const pressSelectAll = (place: Element) => {
  getSelection()?.collapse(place.firstChild, 0);
  return fireEvent.keyDown(place, { key: 'a', ctrlKey: true });
};

test('Ctrl+A selects only the text with the caret, and keeps its default action in fields', () => {
  selectReadingAlone();
  document.body.innerHTML = '<p>对话</p><div data-select-all><p>报告</p><p>结论</p></div><input>';
  const [beside, report] = document.querySelectorAll('p');
  expect(pressSelectAll(report!)).toBe(false);
  expect(String(getSelection())).toBe('报告结论');
  expect(pressSelectAll(beside!)).toBe(true);
  getSelection()?.collapse(report!.firstChild, 0);
  expect(fireEvent.keyDown(document.querySelector('input')!, { key: 'a', ctrlKey: true })).toBe(true);
});
