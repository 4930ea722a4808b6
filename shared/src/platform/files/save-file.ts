import { getHostBridge } from '../host-bridge';
import { nativeServices } from '../native-services';
import { Platform } from '../platform';
import { Toast } from '../toast';
import { arrayBufferToBase64, base64ToUint8Array } from './base64';

/** Safari reads the content only once the user has answered whether to load it. */
const KEPT_MS = 60_000;

interface SaveRequest {
  filename: string;
  mimeType: string;
}

function fail(text1: string, text2: string): false {
  Toast.show({ type: 'error', text1, text2 });
  return false;
}

/** No system takes more than 255 bytes, and a report without a title is named after its first sentence. */
const LONGEST_NAME = 240;

function shortened(filename: string): string {
  const [ending = ''] = /\.[^.\s]{1,8}$/.exec(filename) ?? [];
  const name = new TextEncoder().encode(filename.slice(0, filename.length - ending.length));
  // As a stream, because then half a letter at the end is left out.
  return new TextDecoder().decode(name.subarray(0, LONGEST_NAME), { stream: true }) + ending;
}

/** Null when the user called it off. */
export type Saved = boolean | null;

/** The end of an address, which alone is certain to read the same in both processes. */
const numberOf = (address: string): string => address.slice(address.lastIndexOf('/') + 1);
/** Files handed over whose end the host has not told yet, by the number of their address. */
const handedOver = new Map<string, (isSaved: Saved) => void>();
let isListening = false;

/** The host asks for the place, and knows what came of it. A browser does not say. */
const isSavedByHost = (address: string): Promise<Saved> =>
  new Promise((resolve) => {
    const bridge = getHostBridge();
    if (!bridge) return resolve(true);
    handedOver.set(numberOf(address), resolve);
    if (isListening) return;
    isListening = true;
    bridge.on('app-download-ended', (_event, ended) => {
      const number = numberOf(ended.address);
      handedOver.get(number)?.(ended.isSaved);
      handedOver.delete(number);
    });
  });

/** Starts a download; the window's host puts the file where the user wants it. */
async function downloadInPage({ filename, mimeType }: SaveRequest, content: () => BlobPart): Promise<Saved> {
  try {
    const address = URL.createObjectURL(new Blob([content()], { type: mimeType }));
    const link = document.createElement('a');
    link.href = address;
    link.download = shortened(filename);
    const isSaved = isSavedByHost(address);
    document.body.append(link);
    link.click();
    link.remove();
    setTimeout(() => URL.revokeObjectURL(address), KEPT_MS);
    return await isSaved;
  } catch (error) {
    console.error('saveFileCrossPlatform error', error);
    return fail('保存失败', '无法保存文件，请稍后重试');
  }
}

async function shareOnPhone({ filename, mimeType }: SaveRequest, base64: string): Promise<boolean> {
  console.log('mobile file save', filename, mimeType);
  try {
    const { cacheDirectory, writeBase64, shareFile } = nativeServices();
    const folder = cacheDirectory?.();
    if (!folder || !writeBase64) return fail('保存失败', '无法访问临时目录');
    const address = folder + filename.replaceAll(/[/\\]/g, '_');
    await writeBase64(address, base64);
    if (!shareFile) return fail('分享失败', '设备不支持文件分享');
    await shareFile(address, { mimeType, dialogTitle: `分享 ${filename}` });
    console.log('文件已成功分享');
    return true;
  } catch (error) {
    console.error('移动端文件分享失败:', error);
    return fail('分享失败', '无法分享文件，请稍后重试');
  }
}

/**
 * Hands a file to the user. False means that it failed and that the user has been told; only true may be announced
 * as success.
 */
export async function saveFileCrossPlatform(request: SaveRequest & { base64: string }): Promise<Saved> {
  return Platform.OS === 'web'
    ? downloadInPage(request, () => base64ToUint8Array(request.base64))
    : shareOnPhone(request, request.base64);
}

/** The same for content held as bytes. */
export async function saveFileFromArrayBuffer(
  request: SaveRequest & { arrayBuffer: ArrayBuffer },
): Promise<Saved> {
  return Platform.OS === 'web'
    ? downloadInPage(request, () => request.arrayBuffer)
    : shareOnPhone(request, arrayBufferToBase64(request.arrayBuffer));
}
