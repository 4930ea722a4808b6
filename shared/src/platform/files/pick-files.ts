import { extensionAcceptToMimeTypes, UNKNOWN_MIME_TYPE } from '../mime';
import { nativeServices } from '../native-services';
import { Platform } from '../platform';
import { Toast } from '../toast';
import { uriToFile } from './to-file';

export interface PickFilesOptions {
  /** Extensions, with or without a dot, and MIME types, joined by commas. */
  accept?: string;
  multiple?: boolean;
  maxFiles?: number;
  /**
   * Everything in one folder and those inside it; `webkitRelativePath` tells where a file lies. Phones pick single files
   * instead.
   */
  folder?: boolean;
  /** Only phones read it. */
  mimeTypes?: string[];
}
export type PickFilesResult = { canceled: true } | { canceled: false; files: File[] };

const ANYTHING = '*/*';
/** A dialog that the system closed without telling the page must not keep its caller waiting for ever. */
const GIVE_UP_AFTER_MS = 5 * 60 * 1000;

/** Whoever has chosen forty cards would take all of them for sent. */
function withinLimit<Chosen>(chosen: readonly Chosen[], most = chosen.length): Chosen[] {
  const left = chosen.length - most;
  if (left > 0 && most > 0)
    Toast.show({ type: 'error', text1: `超出数量上限，只加入了前 ${most} 个，另外 ${left} 个没有加入` });
  return chosen.slice(0, most);
}

export const pickFiles = (options: PickFilesOptions = {}): Promise<PickFilesResult> =>
  Platform.OS === 'web' ? pickFilesWeb(options) : pickFilesNative(options);

export function pickFilesWeb(options: PickFilesOptions = {}): Promise<PickFilesResult> {
  const { accept = ANYTHING, folder = false, multiple = folder, maxFiles } = options;
  if (typeof document === 'undefined') return Promise.resolve({ canceled: true });
  return new Promise((resolve) => {
    const input = document.createElement('input');
    input.type = 'file';
    input.accept = accept;
    input.multiple = multiple;
    input.webkitdirectory = folder;
    input.hidden = true;
    const settle = (result: PickFilesResult) => {
      clearTimeout(timer);
      input.removeEventListener('change', choose);
      input.removeEventListener('cancel', cancel);
      input.remove();
      resolve(result);
    };
    const cancel = () => settle({ canceled: true });
    const choose = () => {
      const chosen = [...(input.files ?? [])];
      if (chosen.length === 0) return cancel();
      settle({ canceled: false, files: multiple ? withinLimit(chosen, maxFiles) : chosen.slice(0, 1) });
    };
    const timer = setTimeout(cancel, GIVE_UP_AFTER_MS);
    input.addEventListener('change', choose);
    input.addEventListener('cancel', cancel);
    document.body.append(input);
    input.click();
  });
}

export async function pickFilesNative(options: PickFilesOptions = {}): Promise<PickFilesResult> {
  const { accept = '', folder = false, multiple = folder, maxFiles, mimeTypes } = options;
  const types = mimeTypes ?? extensionAcceptToMimeTypes(accept);
  const chosen = await nativeServices().pickDocuments?.({
    types: types.length ? types : [ANYTHING],
    multiple,
  });
  const kept = withinLimit(chosen ?? [], maxFiles ?? (multiple ? undefined : 1));
  if (kept.length === 0) return { canceled: true };
  const files = await Promise.all(
    kept.map(
      async ({ uri, name, mimeType, file }) =>
        (Platform.OS === 'web' && file) ||
        uriToFile(uri, name || `file-${Date.now()}`, mimeType || UNKNOWN_MIME_TYPE),
    ),
  );
  return { canceled: false, files };
}
