import { afterAll, afterEach, expect, it, vi } from 'vitest';
import { copyTextCrossPlatform } from './clipboard';

const writeText = vi.fn<(text: string) => Promise<void>>();
const command = vi.fn<() => boolean>();
Object.defineProperty(navigator, 'clipboard', { value: { writeText }, configurable: true });
Object.assign(document, { execCommand: command });
afterEach(() => vi.resetAllMocks());
afterAll(() => {
  Reflect.deleteProperty(navigator, 'clipboard');
  Reflect.deleteProperty(document, 'execCommand');
});

it('does not change the clipboard for an empty text', async () => {
  expect(await copyTextCrossPlatform('')).toBe(false);
  expect(writeText).not.toHaveBeenCalled();
});

it.each([true, false])('copies by selection if the clipboard API fails (%s)', async (copied) => {
  writeText.mockRejectedValue(new Error('not focused'));
  let selected = '';
  command.mockImplementation(() => {
    const area = document.activeElement as HTMLTextAreaElement;
    selected = area.value.slice(area.selectionStart, area.selectionEnd);
    return copied;
  });
  const field = document.body.appendChild(document.createElement('input'));
  field.focus();
  expect(await copyTextCrossPlatform('报价 1\n报价 2')).toBe(copied);
  expect(selected).toBe('报价 1\n报价 2');
  expect(document.activeElement).toBe(field);
  expect(document.querySelector('textarea')).toBeNull();
});

it('writes to the clipboard immediately, even if the HTML is not ready yet', async () => {
  const write = vi.fn(async ([item]: Record<string, Promise<Blob>>[]) => {
    await item?.['text/html'];
  });
  Object.assign(navigator.clipboard, { write });
  vi.stubGlobal('ClipboardItem', Object);
  const html = new Promise<string>((resolve) => setTimeout(resolve, 10, '<b>价格</b>'));
  const copying = copyTextCrossPlatform('**价格**', html);
  expect(write).toHaveBeenCalledOnce();
  expect(await copying).toBe(true);
  expect(writeText).not.toHaveBeenCalled();
});
