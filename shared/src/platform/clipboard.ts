import { nativeServices, type ClipboardModule } from './native-services';

export const getClipboardModule = (): ClipboardModule => nativeServices().clipboard ?? {};

/** Fallback for pages without clipboard access: selects a hidden text and copies the selection. */
function copyBySelection(text: string): boolean {
  if (typeof document === 'undefined' || typeof document.execCommand !== 'function') return false;
  const focused = document.activeElement;
  const area = document.createElement('textarea');
  area.value = text;
  area.readOnly = true;
  area.style.cssText = 'position:fixed;top:-1000px;opacity:0';
  // Inside of an open dialog, because its focus trap would take the focus back.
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
 * Copies a text as plain text and as HTML; each program uses the format it supports. The HTML may be a promise, because
 * Safari only allows copying directly in a click handler.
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

/** Copies a text, with `html` as formatted version where supported. Returns whether it succeeded. */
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
      // For example without focus; copying by selection may still work.
    }
  }
  if (copyBySelection(text)) return true;
  const write = getClipboardModule().setStringAsync;
  if (!write) return false;
  await write(text);
  return true;
}
