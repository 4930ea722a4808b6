import type { UserFile } from './types';

export const filesOfChat = (files: readonly UserFile[], chatId: number): UserFile[] =>
  files.filter((file) => file.chat_id != null && String(file.chat_id) === String(chatId));
