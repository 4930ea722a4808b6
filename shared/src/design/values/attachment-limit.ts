/**
 * Maximum number of files in a chat message. In its own file, because the first screen needs it but not
 * `attachments.ts`.
 */
export const CHAT_ATTACHMENT_LIMIT = 5;
