import type { StoreApi } from 'zustand';
import type { ChatContextValue } from '@/conversation/chat-context';
import { asBeingSent, isUnsent } from '@/conversation/messages/unsent-messages';
import type { ChatMessage } from '@/conversation/types';
import type { AuthContextValue } from '@/core/auth';
import { randomUuid } from '@/core/random-id';
import { isContactPolicyEnabled } from '../model/contact-policy';
import { buildAgentRunMessage } from '../model/greeting';
import type { AcquisitionAgent } from '../model/record';
import { storeRun } from './run-turn';
import type { AgentRunOptions } from './types';

/** Sends the message that starts a run to the agent's chat. */
export async function sendRunMessage(
  { auth, chat }: { auth: StoreApi<AuthContextValue>; chat: StoreApi<ChatContextValue> },
  agent: AcquisitionAgent,
  chatId: number,
  { contactsChoice, leadCount, onAccepted }: AgentRunOptions,
): Promise<void> {
  const message = buildAgentRunMessage(leadCount);
  const waitingMessageId = await addMessage(chat, chatId, message);
  // The message of an earlier attempt has arrived after all.
  if (waitingMessageId === null) return onAccepted?.();
  const { accessToken = '', userId } = auth.getState().authData ?? {};
  const searchesContacts = contactsChoice
    ? contactsChoice === 'hunter'
    : isContactPolicyEnabled(agent.prompt_slots ?? {});
  chat.getState().startSSEStream({
    chatId,
    message,
    waitingMessageId,
    accessToken,
    userId,
    isResume: false,
    is_tendata_enabled: true,
    is_hunter_enabled: searchesContacts,
    // Tells the service that the user has chosen for this run; otherwise the agent's setting applies.
    ...(contactsChoice ? { contacts_choice: contactsChoice } : {}),
    execution_source: 'agent_manual',
    onSettled(accepted) {
      if (!accepted) return;
      storeRun(agent.id, chatId, waitingMessageId);
      onAccepted?.();
    },
  });
}

/**
 * Adds the message to the chat as if typed, so that the user can resend it there after a failure. Replaces an equal unsent one;
 * returns null if the service has received that after all.
 */
async function addMessage(
  chat: StoreApi<ChatContextValue>,
  chatId: number,
  message: string,
): Promise<string | null> {
  const { getMessages, getMessagesFromMemory, refreshMessagesFromServer, setMessages } = chat.getState();
  await getMessages(chatId).catch(() => []);
  const isEqual = (other: ChatMessage) => isUnsent(other) && other.message === message;
  const findUnsent = () => getMessagesFromMemory(chatId).find(isEqual);
  let unsent = findUnsent();
  if (unsent) {
    await refreshMessagesFromServer(chatId).catch(() => undefined);
    unsent = findUnsent();
    if (!unsent) return null;
  }
  const id = String(unsent?.id ?? randomUuid());
  setMessages(chatId, (messages) => [
    ...messages.filter((other) => !isEqual(other)),
    asBeingSent({ ...unsent, id, type: 'USER', message }),
  ]);
  return id;
}
