import { draftKey } from '@/navigation/drafts';
import type { ChatConversation } from '@/navigation/types';

interface Prompt {
  text: string;
  /** The user's own question, put back to be edited. */
  isQuestion: boolean;
}
const prompts = new Map<string, Prompt>();
type Chat = Pick<ChatConversation, 'id' | 'agent_id'> | null;

/** The prompt that a button last put into a chat's text box. Until the user edits it, the next prompt replaces it. */
export const lastPromptOf = (chat: Chat): Prompt =>
  prompts.get(draftKey(chat)) ?? { text: '', isQuestion: false };
export const rememberPrompt = (chat: Chat, prompt: Prompt): void => void prompts.set(draftKey(chat), prompt);
