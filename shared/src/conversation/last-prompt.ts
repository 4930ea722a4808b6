import { draftKey } from '@/navigation/drafts';
import type { ChatConversation } from '@/navigation/types';

interface Prompt {
  text: string;
  /** An earlier question of the user, restored for editing. */
  isQuestion: boolean;
}
const prompts = new Map<string, Prompt>();
type Chat = Pick<ChatConversation, 'id' | 'agent_id'> | null;

/**
 * Returns the prompt that a button last put into a chat's composer. The next prompt replaces it unless the
 * user has edited it.
 */
export const getLastPrompt = (chat: Chat): Prompt =>
  prompts.get(draftKey(chat)) ?? { text: '', isQuestion: false };
export const setLastPrompt = (chat: Chat, prompt: Prompt): void => void prompts.set(draftKey(chat), prompt);
