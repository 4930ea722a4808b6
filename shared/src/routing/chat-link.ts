import { CHAT_BASE_PATH } from './paths';
import {
  getNormalizedWebPathFromWindow,
  parseWebHashRoute,
  pathOnSite,
  readPageQuery,
  withoutQuery,
} from './web-path';

/** Also as text, for example from an address: 12 and "12" are the same chat. An unsaved chat has the id -1. */
export type ChatId = number | string;

/** Returns the id of a saved chat as text; null for anything else. */
export function normalizeChatId(value: string | number | null | undefined): string | null {
  if (value === null || value === undefined) return null;
  const text = String(value).trim();
  if (!/^\d+$/.test(text)) return null;
  const id = Number(text);
  return Number.isSafeInteger(id) && id > 0 ? String(id) : null;
}

/** Returns "/chat/12" for a saved chat, else "/chat", the address of a new one. */
export function buildChatRoute(id: string | number | null | undefined): string {
  const valid = normalizeChatId(id);
  return valid ? `${CHAT_BASE_PATH}/${valid}` : CHAT_BASE_PATH;
}

export const parseChatIdFromPath = (path: string): string | null =>
  normalizeChatId(/^\/chat\/([^/?#]+)\/?$/.exec(withoutQuery(path))?.[1]);

export const isChatPath = (path: string): boolean => /^\/chat(\/[^/?#]+\/?)?$/.test(withoutQuery(path));

/** Returns the id of the saved chat that the address names, as "/chat/12" or "/chat?chatId=12". */
export const readChatIdFromWindow = (): string | null =>
  parseChatIdFromPath(parseWebHashRoute()) ??
  parseChatIdFromPath(pathOnSite()) ??
  normalizeChatId(readPageQuery('chatId'));

export const isChatLocation = (): boolean => isChatPath(getNormalizedWebPathFromWindow());
