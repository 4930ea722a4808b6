import { Platform } from '../platform';
import { Toast } from '../toast';

export interface PickFilesOptions {
  /** Comma-separated extensions with a dot, and MIME types. */
  accept?: string;
  multiple?: boolean;
  maxFiles?: number;
  /**
   * Picks all files of a folder and its subfolders; `webkitRelativePath` contains their path. Phones let the user pick
   * individual files instead.
   */
  folder?: boolean;
  /** Used only on phones. */
  mimeTypes?: string[];
}
export type PickFilesResult = { canceled: true } | { canceled: false; files: File[] };

export const ANY_TYPE = '*/*';
/** Timeout for file dialogs that close without an event. */
const TIMEOUT_MS = 5 * 60 * 1000;

/** Limits the number of files and informs the user about those left out. */
export function limitFiles<Chosen>(chosen: readonly Chosen[], max = chosen.length): Chosen[] {
  const excess = chosen.length - max;
  if (excess > 0 && max > 0)
    Toast.show({ type: 'error', text1: `超出数量上限，只加入了前 ${max} 个，另外 ${excess} 个没有加入` });
  return chosen.slice(0, max);
}

/**
 * Opens the file dialog. The desktop client counts as "web"; "native" are the phone apps. Must be called with the press, before
 * anything is loaded: browsers silently refuse a file dialog that comes 5 seconds later.
 */
export const pickFiles = async (options: PickFilesOptions = {}): Promise<PickFilesResult> =>
  Platform.OS === 'web'
    ? pickFilesWeb(options)
    : (await import('./pick-files-native')).pickFilesNative(options);

export function pickFilesWeb(options: PickFilesOptions = {}): Promise<PickFilesResult> {
  const { accept = ANY_TYPE, folder = false, multiple = folder, maxFiles } = options;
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
      settle({ canceled: false, files: multiple ? limitFiles(chosen, maxFiles) : chosen.slice(0, 1) });
    };
    const timer = setTimeout(cancel, TIMEOUT_MS);
    input.addEventListener('change', choose);
    input.addEventListener('cancel', cancel);
    document.body.append(input);
    input.click();
  });
}
