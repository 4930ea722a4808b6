/*
 * Tests when GeneralChipAddInput turns typed, pasted or composed text into an entry, and that it
 * does so once. Every test starts from draw, which renders one existing chip and records the texts
 * passed to onAdd.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { GeneralChipAddInput } from './GeneralChipAddInput';

function draw() {
  const onAdd = vi.fn<(text: string) => void>();
  render(<GeneralChipAddInput values={['已有']} onAdd={onAdd} onRemove={() => {}} />);
  const added = () => onAdd.mock.calls.map(([text]) => text);
  return { user: userEvent.setup(), field: screen.getByRole<HTMLInputElement>('textbox'), added };
}

// Tab blurs the field after each input. The blur commits too, but finds the field already emptied
// and must add nothing more.
it.each([
  ['a comma', 'ab,', ['ab']],
  ['a full-width comma', 'ab，', ['ab']],
  ['Enter', ' ab {Enter}', ['ab']],
  ['nothing but spaces', '  ,{Enter}', []],
])('commits typed text once at %s', async (_, keys, expected) => {
  const { user, field, added } = draw();
  await user.type(field, keys);
  await user.tab();
  expect(added()).toEqual(expected);
  expect(field.value).toBe('');
});

// 'a, b,,' ends in a comma, so it commits at once and loses just that one. 'c, d' has a comma only
// inside and waits for the button.
it('keeps pasted text whole and cuts one comma at its end', async () => {
  const { user, field, added } = draw();
  await user.click(field);
  await user.paste('a, b,,');
  await user.paste('c, d');
  expect(added()).toEqual(['a, b,']);
  await user.click(screen.getByRole('button', { name: '添加' }));
  expect(added()).toEqual(['a, b,', 'c, d']);
  // The field keeps the focus for the next entry, also when a chip is pressed.
  expect(document.activeElement).toBe(field);
  // 'ef' stays a draft: pressing the chip causes no blur, so there are still two entries.
  await user.type(field, 'ef');
  await user.click(screen.getByText('已有'));
  expect(document.activeElement).toBe(field);
  expect(added()).toHaveLength(2);
});

// Input methods may use commas and Enter themselves, so nothing is added until compositionEnd.
// Then '你好 ，' loses its comma and the space before it.
it('ignores commas and Enter during a composition', () => {
  const { field, added } = draw();
  fireEvent.compositionStart(field);
  fireEvent.change(field, { target: { value: "ni'hao," } });
  fireEvent.keyDown(field, { key: ',', keyCode: 229 });
  fireEvent.keyDown(field, { key: 'Enter', isComposing: true });
  expect(added()).toEqual([]);
  fireEvent.change(field, { target: { value: '你好 ，' } });
  fireEvent.compositionEnd(field);
  expect(added()).toEqual(['你好']);
});

// No compositionEnd is fired here; the press itself has to take over the open text.
it('adds the text of an open composition when the button is pressed', async () => {
  const { user, field, added } = draw();
  field.focus();
  fireEvent.compositionStart(field);
  fireEvent.change(field, { target: { value: '水泵' } });
  await user.click(screen.getByRole('button', { name: /^添加/ }));
  expect(added()).toEqual(['水泵']);
});
