import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { expect, it, vi } from 'vitest';
import { OtpInput } from './OtpInput';

it('has the initial focus, reads a pasted code, and selects it on focus to be overwritten', async () => {
  const user = userEvent.setup();
  const onChangeText = vi.fn<(text: string) => void>();
  function Code() {
    const [code, setCode] = useState('');
    const change = (text: string) => {
      onChangeText(text);
      setCode(text.replaceAll(/\D/g, ''));
    };
    return <OtpInput value={code} onChangeText={change} />;
  }
  render(<Code />);
  const field = screen.getByLabelText<HTMLInputElement>('验证码');
  expect(document.activeElement).toBe(field);
  await user.paste('【澜策】验证码 12');
  await user.clear(field);
  onChangeText.mockClear();
  await user.paste('【澜策】5 分钟内有效，验证码：123 456。');
  expect(onChangeText.mock.calls).toEqual([['123456']]);
  await user.keyboard('7');
  expect(field.value).toBe('123456');
  field.blur();
  field.focus();
  await user.keyboard('9');
  expect(field.value).toBe('9');
});
