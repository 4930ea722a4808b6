/**
 * Maximum number of files in a chat message. In its own file, because the first screen needs it but not
 * `attachments.ts`.
 */
export const CHAT_ATTACHMENT_LIMIT = 5;
export const tooManyAttachments = (limit: number): string => `最多只能选择${limit}个附件`;
