/** Files of one chat message. Apart from what else is known of them: the first screen says it. */
export const CHAT_ATTACHMENT_LIMIT = 5;
