import { afterEach, expect, it, vi } from 'vitest';
import { extensionAcceptToMimeTypes } from '../mime';
import { Toast } from '../toast';
import { arrayBufferToBase64, base64ToUint8Array } from './base64';
import { pickFiles, type PickFilesOptions } from './pick-files';
import { saveFileCrossPlatform, saveFileFromArrayBuffer } from './save-file';

afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
  Toast.hide();
});

it.each([
  ['.PDF, docx ,, TXT', ['application/pdf', expect.stringContaining('wordprocessingml'), 'text/plain']],
  ['image/png,png,jpg,jpeg', ['image/png', 'image/jpeg']],
  ['constructor,exe', []],
])('the accept list %j', (accept, types) => expect(extensionAcceptToMimeTypes(accept)).toEqual(types));

/** Opens a pick and gives its input, as the user's dialog would. */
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
])('of five chosen files %j keeps %i', async (options, kept) => {
  const { result, input, choose } = open(options);
  choose(5);
  expect(await result).toMatchObject({ canceled: false, files: { length: kept } });
  expect(input.webkitdirectory).toBe(options.folder === true);
  expect(document.querySelector('input')).toBeNull();
  // Whoever may choose several hears of those left out.
  expect(Toast.getState().visible).toBe(kept === 3);
});

it('settles a pick once, also when the dialog is closed or forgotten', async () => {
  const closed = open({});
  closed.input.dispatchEvent(new Event('cancel'));
  closed.choose(1);
  expect(await closed.result).toEqual({ canceled: true });

  vi.useFakeTimers();
  const forgotten = open({});
  vi.advanceTimersByTime(5 * 60_000);
  forgotten.choose(1);
  expect(await forgotten.result).toEqual({ canceled: true });
});

it('keeps every byte of a large file in base64', () => {
  const bytes = Uint8Array.from({ length: 70_000 }, (_, index) => (index * 31) % 256);
  expect(base64ToUint8Array(arrayBufferToBase64(bytes.buffer)).join()).toBe(bytes.join());
});

it('saves under the given name, and answers false with a notice when it cannot', async () => {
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
  // Phones ask first, and read the content after that.
  expect(revoke).not.toHaveBeenCalled();

  vi.spyOn(console, 'error').mockReturnValue();
  expect(await saveFileCrossPlatform({ ...file, base64: 'not base64!' })).toBe(false);
  expect(Toast.getState()).toMatchObject({ visible: true, message: { type: 'error', text1: '保存失败' } });
  expect(click).toHaveBeenCalledTimes(2);
});

it("the window's host says what came of a file", async () => {
  const told: ((event: unknown, ended: unknown) => void)[] = [];
  const on = (_channel: string, callback: (typeof told)[number]) => told.push(callback);
  vi.stubGlobal('hostBridge', { invoke: on, on, removeAllListeners: on });
  const tell = (address: string, isSaved: boolean | null) =>
    told.forEach((hear) => hear({}, { address, isSaved }));
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockReturnValue();
  const saving = ['blob:1', 'blob:2'].map((address) => {
    URL.createObjectURL = () => address;
    return saveFileCrossPlatform({ filename: '报价.txt', mimeType: 'text/plain', base64: '' });
  });
  tell('blob:2', null);
  tell('blob:1', true);
  expect(await Promise.all(saving)).toEqual([true, null]);
  vi.unstubAllGlobals();
});

it.each([
  ['a whole sentence', `${'长'.repeat(300)}.pdf`, `${'长'.repeat(80)}.pdf`],
  ['a letter that would be cut', `a${'长'.repeat(300)}`, `a${'长'.repeat(79)}`],
  ['versions', 'Offer v1.2 final', 'Offer v1.2 final'],
])('gives a file a name that the system takes: %s', async (_, filename, name) => {
  URL.createObjectURL = () => 'blob:1';
  let saved = '';
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    saved = this.download;
  });
  await saveFileCrossPlatform({ filename, mimeType: 'application/pdf', base64: '' });
  expect(saved).toBe(name);
});
