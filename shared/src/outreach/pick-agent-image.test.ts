import { afterEach, expect, it, vi } from 'vitest';
import { testService } from '../../../service/testing';
import { pickAndUploadAgentImage } from './pick-agent-image';

const service = testService({ as: 'complete' });
afterEach(() => vi.restoreAllMocks());

function choose(file: File | null): void {
  vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementation(function (this: HTMLInputElement) {
    if (file) Object.defineProperty(this, 'files', { value: [file] });
    this.dispatchEvent(new Event(file ? 'change' : 'cancel'));
  });
}
const picture = (type: string, bytes: number) => new File([new Uint8Array(bytes)], 'Logo.PNG', { type });
const MAX_BYTES = 2 * 1024 * 1024;
const IN_SIGNATURE = /^sigimg:public-resource\/u-complete\/agent\/[\w-]+\.png$/;

it.each([
  {
    given: 'a picture of the maximum size',
    file: picture('image/png', MAX_BYTES),
    message: '签名图片已上传',
    result: IN_SIGNATURE,
  },
  { given: 'a PNG without a type', file: picture('', 9), message: '签名图片已上传', result: IN_SIGNATURE },
  {
    given: 'a picture that is one byte too large',
    file: picture('image/png', MAX_BYTES + 1),
    message: '签名图片不能超过 2MB',
  },
  { given: 'a GIF', file: picture('image/gif', 9), message: '签名图片仅支持 PNG / JPG / WebP' },
  { given: 'nothing', file: null },
  {
    given: 'a picture whose upload fails',
    file: picture('image/png', 9),
    isFailing: true,
    message: '签名图片上传失败',
  },
])('the user chooses $given: $message', async ({ file, message, result, isFailing }) => {
  choose(file);
  if (isFailing) service.faults.add({ path: '/*', method: 'POST', status: 500 });
  const messages: string[] = [];
  const addMessage = (text: string) => void messages.push(text);
  const image = await pickAndUploadAgentImage({
    userId: 'u-complete',
    returnFormat: 'placeholder',
    label: '签名图片',
    onWarning: addMessage,
    onError: addMessage,
    onErrorResult: (_, fallback) => addMessage(fallback),
    onSuccess: addMessage,
  });
  expect(messages).toEqual(message ? [message] : []);
  if (result) expect(image).toMatch(result);
  else expect(image).toBeNull();
});
