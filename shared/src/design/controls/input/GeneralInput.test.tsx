import { fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { expect, it, vi } from 'vitest';
import { GeneralInput, type GeneralInputProps } from './GeneralInput';

function Held({ onChangeText, ...props }: Partial<GeneralInputProps>) {
  const [value, setValue] = useState('');
  const change = (text: string) => {
    onChangeText?.(text);
    setValue(text);
  };
  return <GeneralInput label="名称" {...props} value={value} onChangeText={change} />;
}

it('reports composed text only when the composition ends, and ignores its Enter', () => {
  const onChangeText = vi.fn<(text: string) => void>();
  const onSubmitEditing = vi.fn<() => void>();
  const onKeyPress = vi.fn<() => void>();
  render(<Held onChangeText={onChangeText} onSubmitEditing={onSubmitEditing} onKeyPress={onKeyPress} />);
  const field = screen.getByLabelText<HTMLInputElement>('名称');
  field.focus();
  fireEvent.compositionStart(field);
  fireEvent.change(field, { target: { value: 'shang hai' } });
  expect(field.value).toBe('shang hai');
  fireEvent.keyDown(field, { key: 'Enter', keyCode: 229 });
  expect(onChangeText).not.toHaveBeenCalled();
  fireEvent.change(field, { target: { value: '上海' } });
  fireEvent.compositionEnd(field);
  expect(onChangeText.mock.calls).toEqual([['上海']]);
  expect(field.value).toBe('上海');
  expect([onSubmitEditing, onKeyPress].map((call) => call.mock.calls.length)).toEqual([0, 0]);
  expect(document.activeElement).toBe(field);

  fireEvent.keyDown(field, { key: 'Enter' });
  expect(onSubmitEditing).toHaveBeenCalledOnce();
  // The field keeps the focus for further typing.
  expect(document.activeElement).toBe(field);
});

it('reports further typing after a composition without an end event', () => {
  const onChangeText = vi.fn<(text: string) => void>();
  render(<Held onChangeText={onChangeText} />);
  const field = screen.getByLabelText<HTMLInputElement>('名称');
  fireEvent.compositionStart(field);
  fireEvent.input(field, { target: { value: '上海' }, isComposing: true });
  // Undo during the composition.
  fireEvent.input(field, { target: { value: '' }, isComposing: false });
  fireEvent.input(field, { target: { value: '宁波' }, isComposing: false });
  expect(onChangeText.mock.calls.at(-1)).toEqual(['宁波']);
});

it('shows the error of a required field that was left empty, until something is typed', async () => {
  const user = userEvent.setup();
  render(<Held required autoError />);
  const field = screen.getByRole('textbox');
  await user.click(field);
  expect(screen.queryByRole('alert')).toBeNull();
  await user.tab();
  expect(screen.getByRole('alert').textContent).toBe('请检查输入内容');
  await user.type(field, '海');
  expect(screen.queryByRole('alert')).toBeNull();
  await user.clear(field);
  expect(field.getAttribute('aria-invalid')).toBe('true');
});

it('inserts a new line on Enter in a text area and shows the length', async () => {
  const user = userEvent.setup();
  const onSubmitEditing = vi.fn<() => void>();
  render(<Held multiline maxLength={200} onSubmitEditing={onSubmitEditing} />);
  await user.type(screen.getByLabelText('名称'), 'ab{Enter}c');
  expect(screen.getByText('4/200')).toBeTruthy();
  expect(onSubmitEditing).not.toHaveBeenCalled();
});

it('removes invisible characters from pasted numbers and addresses', () => {
  const onChangeText = vi.fn<(text: string) => void>();
  render(<Held onChangeText={onChangeText} />);
  const field = screen.getByLabelText('名称');
  fireEvent.change(field, { target: { value: '\u202D+86 138 0013 8000\u202C' } });
  fireEvent.change(field, { target: { value: 'ann@\u200Bacme.example' } });
  expect(onChangeText.mock.calls.flat()).toEqual(['+86 138 0013 8000', 'ann@acme.example']);
});

it.each([
  ['decimal-pad', '７。5', '7.5'],
  ['email-address', 'ann＠acme。com', 'ann@acme.com'],
  ['url', 'www。acme．com／价格（新）', 'www.acme.com/价格（新）'],
  ['default', '７。', '７。'],
] as const)('converts full-width characters for keyboardType %s', (type, typed, text) => {
  const onChangeText = vi.fn<(text: string) => void>();
  render(<Held keyboardType={type} onChangeText={onChangeText} />);
  fireEvent.change(screen.getByLabelText('名称'), { target: { value: typed } });
  expect(onChangeText).toHaveBeenCalledWith(text);
});

it('keeps the caret position when the typed text is corrected', async () => {
  const user = userEvent.setup();
  render(<Held keyboardType="email-address" />);
  const field = screen.getByLabelText<HTMLInputElement>('名称');
  await user.type(field, 'ann@acmecom');
  await user.type(field, '。', { initialSelectionStart: 8 });
  await user.keyboard('x');
  expect(field.value).toBe('ann@acme.xcom');
});
