import { nativeServices, type ClipboardModule } from './native-services';

export const getClipboardModule = (): ClipboardModule => nativeServices().clipboard ?? {};

/** The way of pages that may not use the clipboard directly: select a hidden text, then copy the selection. */
function copyBySelection(text: string): boolean {
  if (typeof document === 'undefined' || typeof document.execCommand !== 'function') return false;
  const focused = document.activeElement;
  const area = document.createElement('textarea');
  area.value = text;
  area.readOnly = true;
  area.style.cssText = 'position:fixed;top:-1000px;opacity:0';
  // A dialog takes the focus back from everything outside it.
  (focused?.closest('[role=dialog]') ?? document.body).append(area);
  try {
    area.focus({ preventScroll: true });
    area.select();
    area.setSelectionRange(0, text.length);
    return document.execCommand('copy');
  } catch {
    return false;
  } finally {
    area.remove();
    if (focused instanceof HTMLElement) focused.focus({ preventScroll: true });
  }
}

/**
 * Puts a text on the clipboard together with its formatted form: each program takes what it can show. Safari lets a page copy
 * only at the press itself, so the formatted form is promised there and may come later.
 */
async function copyFormatted(text: string, html: string | Promise<string>): Promise<boolean> {
  const formatted = Promise.resolve(html).then((form) => {
    if (!form) throw new Error('no formatted form');
    return new Blob([form], { type: 'text/html' });
  });
  try {
    const item = { 'text/plain': new Blob([text], { type: 'text/plain' }), 'text/html': formatted };
    await navigator.clipboard.write([new ClipboardItem(item)]);
    return true;
  } catch {
    formatted.catch(() => undefined);
    return false;
  }
}

/** Copies a text by whatever way works here, and `html` beside it where that is possible; true only when it is on the clipboard. */
export async function copyTextCrossPlatform(
  text: string | null | undefined,
  html: string | Promise<string> = '',
): Promise<boolean> {
  if (!text) return false;
  if (html && (await copyFormatted(text, html))) return true;
  if (typeof navigator !== 'undefined' && typeof navigator.clipboard?.writeText === 'function') {
    try {
      await navigator.clipboard.writeText(text);
      return true;
    } catch {
      // Refused, for example without focus: the selection may still work.
    }
  }
  if (copyBySelection(text)) return true;
  const write = getClipboardModule().setStringAsync;
  if (!write) return false;
  await write(text);
  return true;
}
