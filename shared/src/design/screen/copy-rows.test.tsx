import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { copyRows } from './copy-rows';

test('separates the lines of a copied cell by spaces and skips avatar initials', () => {
  render(
    <div role="table" onCopy={copyRows}>
      <div role="row">
        <div role="cell">
          <div>2026-12-24</div>
          <div>09:37</div>
        </div>
        <div role="cell">
          <div aria-hidden>许</div>
          <div>
            许<b>安然</b>
          </div>
          <div>an@x.cn</div>
        </div>
      </div>
    </div>,
  );
  const table = screen.getByRole('table');
  getSelection()?.selectAllChildren(table);
  const copied: Record<string, string> = {};
  const setData = (type: string, text: string) => void (copied[type] = text);
  fireEvent.copy(table, { clipboardData: { setData } });
  expect(copied['text/plain']).toBe('2026-12-24 09:37\t许安然 an@x.cn');
});
