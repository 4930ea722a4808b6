import { getHostBridge } from '../host-bridge';
import { nativeServices } from '../native-services';
import { Platform } from '../platform';
import { Toast } from '../toast';
import { arrayBufferToBase64, base64ToUint8Array } from './base64';

/** Safari reads the content only after the user has confirmed the download. */
const REVOKE_AFTER_MS = 60_000;

interface SaveRequest {
  filename: string;
  mimeType: string;
}

function fail(text1: string, text2: string): false {
  Toast.show({ type: 'error', text1, text2 });
  return false;
}

/** Maximum length in bytes; file systems allow 255. Reports without a title are named after their first sentence. */
const MAX_NAME_BYTES = 240;

function shortenName(filename: string): string {
  const [extension = ''] = /\.[^.\s]{1,8}$/.exec(filename) ?? [];
  const name = new TextEncoder().encode(filename.slice(0, filename.length - extension.length));
  // With `stream`, an incomplete character at the end is dropped.
  return new TextDecoder().decode(name.subarray(0, MAX_NAME_BYTES), { stream: true }) + extension;
}

/** True if the file was saved, false after a failure, null if the user cancelled. */
export type Saved = boolean | null;

/** The id at the end of a blob URL; the rest of the URL may differ between host and page. */
const getBlobId = (address: string): string => address.slice(address.lastIndexOf('/') + 1);
/** Downloads for which the host has not reported a result yet, by blob id. */
const pendingDownloads = new Map<string, (isSaved: Saved) => void>();
let isListening = false;

/** Waits for the download result from the host. Browsers do not report one, so it is assumed to succeed. */
const waitForDownload = (address: string): Promise<Saved> =>
  new Promise((resolve) => {
    const bridge = getHostBridge();
    if (!bridge) return resolve(true);
    pendingDownloads.set(getBlobId(address), resolve);
    if (isListening) return;
    isListening = true;
    bridge.on('app-download-ended', (_event, ended) => {
      const id = getBlobId(ended.address);
      pendingDownloads.get(id)?.(ended.isSaved);
      pendingDownloads.delete(id);
    });
  });

/** Starts a download; in the desktop client the host asks the user for the folder. */
async function downloadInPage({ filename, mimeType }: SaveRequest, content: () => BlobPart): Promise<Saved> {
  try {
    const address = URL.createObjectURL(new Blob([content()], { type: mimeType }));
    const link = document.createElement('a');
    link.href = address;
    link.download = shortenName(filename);
    const isSaved = waitForDownload(address);
    document.body.append(link);
    link.click();
    link.remove();
    setTimeout(() => URL.revokeObjectURL(address), REVOKE_AFTER_MS);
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
 * Saves a file for the user. Returns false after a failure, for which a message was already shown; show a success
 * message only for true.
 */
export async function saveFileCrossPlatform(request: SaveRequest & { base64: string }): Promise<Saved> {
  return Platform.OS === 'web'
    ? downloadInPage(request, () => base64ToUint8Array(request.base64))
    : shareOnPhone(request, request.base64);
}

/** Like `saveFileCrossPlatform`, for binary content. */
export async function saveFileFromArrayBuffer(
  request: SaveRequest & { arrayBuffer: ArrayBuffer },
): Promise<Saved> {
  return Platform.OS === 'web'
    ? downloadInPage(request, () => request.arrayBuffer)
    : shareOnPhone(request, arrayBufferToBase64(request.arrayBuffer));
}
