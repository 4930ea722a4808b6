import { shell, type WebContents } from 'electron';
import { tellFailure } from './tell-failure';

export const isWebAddress = (address: string): boolean => /^https?:/i.test(address);

/** Links that the context menu offers to open. */
const CONTEXT_MENU_LINK_PROTOCOL = /^(https?|mailto):/i;

/** Addresses that the system's browser or mail program may be handed, wherever they come from. */
export const isOutsideAddress = (address: string): boolean => CONTEXT_MENU_LINK_PROTOCOL.test(address);

/** Hands an address to the system, or refuses it silently; one that the system has no program for is told. */
export function openOutside(address: string): void {
  if (!isOutsideAddress(address)) return;
  shell.openExternal(address).catch((error: unknown) => {
    console.error('[host] The system did not open an address:', error);
    const program = isWebAddress(address) ? '浏览器' : '邮件程序';
    tellFailure(`无法打开${program}`, `请在系统设置中选择默认的${program}，然后重试。`);
  });
}

/** As long as a browser lets a page act on a press. */
const PRESS_COUNTS_MS = 5000;
const PRESSES = new Set(['mouseDown', 'rawKeyDown', 'keyDown', 'gestureTap']);
const pressed = new WeakMap<WebContents, number>();

/** Remembers when the user last pressed something in a page. */
export function watchPresses(contents: WebContents): void {
  contents.on('input-event', (_event, { type }) => {
    if (PRESSES.has(type)) pressed.set(contents, Date.now());
  });
}

/** For pages that are not the client: one press opens one address, and without a press none opens. */
export function openOutsideAfterPress(contents: WebContents, address: string): void {
  const isRecent = Date.now() - (pressed.get(contents) ?? -Infinity) < PRESS_COUNTS_MS;
  pressed.delete(contents);
  if (isRecent) openOutside(address);
}
