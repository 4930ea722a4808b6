import { afterEach, expect, it, vi } from 'vitest';
import { extensionAcceptToMimeTypes } from '../mime';
import { Toast } from '../toast';
import { arrayBufferToBase64, base64ToUint8Array } from './base64';
import { pickFiles, type PickFilesOptions } from './pick-files';
import { saveFileCrossPlatform, saveFileFromArrayBuffer } from './save-file';

afterEach(() => {
  vi.restoreAllMocks();
});

it.each([
  ['.PDF, docx ,, TXT', ['application/pdf', expect.stringContaining('wordprocessingml'), 'text/plain']],
  ['image/png,png,jpg,jpeg', ['image/png', 'image/jpeg']],
  ['constructor,exe', []],
])('the accept list %j', (accept, types) => expect(extensionAcceptToMimeTypes(accept)).toEqual(types));

/** Starts picking files; `choose` simulates the selection in the file dialog. */
function open(options: PickFilesOptions) {
  const result = pickFiles(options);
  const input = document.querySelector('input') as HTMLInputElement;
  const choose = (count: number) => {
    const files = Array.from({ length: count }, (_, index) => new File(['x'], `${index}.txt`));
    Object.defineProperty(input, 'files', { value: files });
    input.dispatchEvent(new Event('change'));
  };
  return { result, input, choose };
}

it.each<[PickFilesOptions, number]>([
  [{ multiple: true, maxFiles: 3 }, 3],
  [{ multiple: true, maxFiles: 0 }, 0],
  [{ multiple: true }, 5],
  [{ maxFiles: 3 }, 1],
  [{ folder: true }, 5],
])('with %j, returns %i of five chosen files', async (options, count) => {
  const { result, input, choose } = open(options);
  choose(5);
  expect(await result).toMatchObject({ canceled: false, files: { length: count } });
  expect(input.webkitdirectory).toBe(options.folder === true);
  expect(document.querySelector('input')).toBeNull();
  // Shows a message if files were left out.
  expect(Toast.getState().visible).toBe(count === 3);
});

it('resolves when the file dialog is closed, or after a timeout', async () => {
  const closed = open({});
  closed.input.dispatchEvent(new Event('cancel'));
  closed.choose(1);
  expect(await closed.result).toEqual({ canceled: true });

  vi.useFakeTimers();
  const abandoned = open({});
  vi.advanceTimersByTime(5 * 60_000);
  abandoned.choose(1);
  expect(await abandoned.result).toEqual({ canceled: true });
});

it('encodes and decodes a large file', () => {
  const bytes = Uint8Array.from({ length: 70_000 }, (_, index) => (index * 31) % 256);
  expect(base64ToUint8Array(arrayBufferToBase64(bytes.buffer)).join()).toBe(bytes.join());
});

it('saves under the given name; on failure returns false and shows a message', async () => {
  const content = vi.fn<(blob: Blob) => string>(() => 'blob:1');
  const revoke = vi.fn<() => void>();
  Object.assign(URL, { createObjectURL: content, revokeObjectURL: revoke });
  const click = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: unknown) {
    expect(this).toMatchObject({ download: '报价.txt', href: 'blob:1' });
  });
  const file = { filename: '报价.txt', mimeType: 'text/plain' };
  expect(await saveFileCrossPlatform({ ...file, base64: btoa('abc') })).toBe(true);
  expect(await saveFileFromArrayBuffer({ ...file, arrayBuffer: new ArrayBuffer(5) })).toBe(true);
  expect(content.mock.calls.map(([{ size, type }]) => [size, type])).toEqual([
    [3, 'text/plain'],
    [5, 'text/plain'],
  ]);
  expect(Toast.getState().visible).toBe(false);
  // The URL must stay valid, as phones read the content after a confirmation.
  expect(revoke).not.toHaveBeenCalled();

  vi.spyOn(console, 'error').mockReturnValue();
  expect(await saveFileCrossPlatform({ ...file, base64: 'not base64!' })).toBe(false);
  expect(Toast.getState()).toMatchObject({ visible: true, message: { type: 'error', text1: '保存失败' } });
  expect(click).toHaveBeenCalledTimes(2);
});

it('returns the result that the host reports for a download', async () => {
  const listeners: ((event: unknown, ended: unknown) => void)[] = [];
  const on = (_channel: string, callback: (typeof listeners)[number]) => listeners.push(callback);
  vi.stubGlobal('hostBridge', { invoke: on, on, removeAllListeners: on });
  const reportEnd = (address: string, isSaved: boolean | null) =>
    listeners.forEach((listener) => listener({}, { address, isSaved }));
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockReturnValue();
  const saving = ['blob:1', 'blob:2'].map((address) => {
    URL.createObjectURL = () => address;
    return saveFileCrossPlatform({ filename: '报价.txt', mimeType: 'text/plain', base64: '' });
  });
  reportEnd('blob:2', null);
  reportEnd('blob:1', true);
  expect(await Promise.all(saving)).toEqual([true, null]);
  vi.unstubAllGlobals();
});

it.each([
  ['a long name', `${'长'.repeat(300)}.pdf`, `${'长'.repeat(80)}.pdf`],
  ['a character at the limit', `a${'长'.repeat(300)}`, `a${'长'.repeat(79)}`],
  ['a version number', 'Offer v1.2 final', 'Offer v1.2 final'],
])('shortens file names to a valid length: %s', async (_, filename, name) => {
  URL.createObjectURL = () => 'blob:1';
  let saved = '';
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    saved = this.download;
  });
  await saveFileCrossPlatform({ filename, mimeType: 'application/pdf', base64: '' });
  expect(saved).toBe(name);
});
