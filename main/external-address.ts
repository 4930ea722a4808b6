import { shell, type WebContents } from 'electron';
import { showErrorDialog } from './error-dialog';

export const isWebAddress = (address: string): boolean => /^https?:/i.test(address);

/** Protocols that may be opened outside the application. */
const CONTEXT_MENU_LINK_PROTOCOL = /^(https?|mailto):/i;

/** Whether an address may be opened in the system's browser or mail program. */
export const isExternalAddress = (address: string): boolean => CONTEXT_MENU_LINK_PROTOCOL.test(address);

/**
 * Opens an address in the system's browser or mail program; other protocols are ignored. Shows an error when
 * the system has no program for it.
 */
export function openExternally(address: string): void {
  if (!isExternalAddress(address)) return;
  shell.openExternal(address).catch((error: unknown) => {
    console.error('[host] The system did not open an address:', error);
    const program = isWebAddress(address) ? '浏览器' : '邮件程序';
    showErrorDialog(`无法打开${program}`, `请在系统设置中选择默认的${program}，然后重试。`);
  });
}

/** The time for which a browser counts an input as user activation. */
const ACTIVATION_MS = 5000;
const INPUT_TYPES = new Set(['mouseDown', 'rawKeyDown', 'keyDown', 'gestureTap']);
const lastInput = new WeakMap<WebContents, number>();

/** Stores when the user last clicked or typed in a page. */
export function trackInput(contents: WebContents): void {
  contents.on('input-event', (_event, { type }) => {
    if (INPUT_TYPES.has(type)) lastInput.set(contents, Date.now());
  });
}

/** For pages other than the client: each user input allows one address to be opened. */
export function openExternallyAfterInput(contents: WebContents, address: string): void {
  const isRecent = Date.now() - (lastInput.get(contents) ?? -Infinity) < ACTIVATION_MS;
  lastInput.delete(contents);
  if (isRecent) openExternally(address);
}
