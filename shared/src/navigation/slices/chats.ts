import { commitComposition } from '@/design/controls/input/composition';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { changed } from '@/platform/change';
import { emitCrossPlatformEvent } from '@/platform/events';
import { latestRun } from '@/platform/latest-run';
import { readUtc } from '@/platform/time';
import { buildChatRoute, isChatLocation, readChatIdFromWindow } from '@/routing/chat-link';
import { navigation } from '@/routing/navigation';
import { deleteChat, listChats, pinChat, renameChat } from '../api';
import { draftKey, sentKey, withDraft } from '../drafts';
import { createTempChatConversation, isNewChat, NEW_CHAT_ID } from '../new-chat';
import { mergeBrokenRead } from '@/core/http';
import { filesOfChat } from '../files-of-chat';
import type { Slice } from '../slice';
import type { ChatConversation } from '../types';

/** Whoever wants a new chat before the list is there does not want the one that the address names any more. */
function leaveAddressedChat(): void {
  if (isChatLocation() && readChatIdFromWindow())
    navigation.navigate(buildChatRoute(NEW_CHAT_ID), { replace: true });
}

const isSaved = (chat: ChatConversation): boolean => !isNewChat(chat.id);

/**
 * Now, or just after the latest chat where this computer's clock is behind: the one written in would sink in the list.
 */
function afterAll(chats: readonly ChatConversation[]): string {
  const times = chats.filter(isSaved).map((chat) => readUtc(chat.last_message_created_at)?.getTime() ?? 0);
  return new Date(Math.max(Date.now(), ...times.map((time) => time + 1))).toISOString();
}

type Keys =
  | 'conversations'
  | 'selectedConversation'
  | 'selectedConversationId'
  | 'besideChatId'
  | 'chatInput'
  | 'drafts'
  | 'chatListLoading'
  | 'chatListLoaded'
  | 'chatListFailed'
  | 'conversationLoading'
  | 'creatingNewChat'
  | 'selectedOrgMemberUserId'
  | 'setConversations'
  | 'setSelectedConversation'
  | 'setSelectedConversationId'
  | 'setChatInput'
  | 'holdSentText'
  | 'setCreatingNewChat'
  | 'setSelectedOrgMemberUserId'
  | 'refreshConversations'
  | 'pinConversation'
  | 'deleteConversation'
  | 'renameConversation'
  | 'addNewChat'
  | 'handleNewChat'
  | 'onConversationSelect'
  | 'handlerSelectConversationById'
  | 'onRefreshConversationLastMessage';

/** The conversations, with the unsaved new chat always first, and which of them is open. */
export const createChatSlice: Slice<Keys> = ({ set, get, isSignedIn }) => {
  const nextLoad = latestRun();
  let changing: Promise<unknown> = Promise.resolve();
  /** Names and pins go out one after the other, or the first choice could be the one that stays. */
  const inTurn = <Answer>(change: () => Promise<Answer>): Promise<Answer> => {
    const answer = changing.then(change);
    changing = answer;
    return answer;
  };

  const select = (chat: ChatConversation | null) =>
    set(({ files, drafts }) => {
      const id = chat?.id ?? NEW_CHAT_ID;
      return {
        chatInput: drafts[draftKey(chat)] ?? '',
        selectedConversation: chat,
        selectedConversationId: id,
        besideChatId: null,
        relatedFiles: filesOfChat(files, id),
      };
    });
  /** Also for a chat that the list does not hold yet: the next load completes its record. */
  const selectById = (id: number) =>
    select(get().conversations.find((chat) => String(chat.id) === String(id)) ?? { id });

  /** Replaces the list; the open chat takes its new record from it. */
  const put = (conversations: ChatConversation[]) =>
    set(({ selectedConversation: open }) => ({
      conversations,
      selectedConversation: (open && conversations.find((chat) => chat.id === open.id)) ?? open,
    }));
  const patch = (id: number, fields: Partial<ChatConversation>) =>
    put(get().conversations.map((chat) => (String(chat.id) === String(id) ? { ...chat, ...fields } : chat)));

  const firstChat = createTempChatConversation();
  return {
    conversations: [firstChat],
    selectedConversation: firstChat,
    selectedConversationId: NEW_CHAT_ID,
    besideChatId: null,
    chatInput: '',
    drafts: {},
    chatListLoading: false,
    chatListLoaded: false,
    chatListFailed: false,
    conversationLoading: false,
    creatingNewChat: false,
    selectedOrgMemberUserId: null,
    setConversations: (change) => put(changed(change, get().conversations)),
    setSelectedConversation(chat) {
      // News about the open chat opens nothing: it stays beside the screen where it stands.
      if (chat && isSaved(chat) && chat.id === get().selectedConversation?.id)
        set({ selectedConversation: chat });
      else select(chat);
    },
    setSelectedConversationId(id) {
      if (id !== get().selectedConversationId) selectById(id);
    },
    setChatInput: (change, chat = get().selectedConversation) =>
      set(({ drafts, selectedConversation }) => {
        const key = draftKey(chat);
        const text = changed(change, drafts[key] ?? '');
        return {
          drafts: withDraft(drafts, key, text),
          ...(key === draftKey(selectedConversation) ? { chatInput: text } : {}),
        };
      }),
    holdSentText: (text, chat) => set(({ drafts }) => ({ drafts: withDraft(drafts, sentKey(chat), text) })),
    setCreatingNewChat: (creatingNewChat) => set({ creatingNewChat }),
    setSelectedOrgMemberUserId(userId) {
      set({ selectedOrgMemberUserId: userId });
      const { selectedConversation, userInfo, besideChatId } = get();
      const owner = selectedConversation?.user_id;
      // A colleague's chat, which cannot be written in, would wait on the chat screen under another's name.
      if (owner && owner !== userId && owner !== userInfo?.user_id && besideChatId === null)
        select(createTempChatConversation());
    },

    async refreshConversations(selectNew = true) {
      const newChat = createTempChatConversation();
      if (selectNew) {
        select(newChat);
        set(({ conversations, mobileNavState }) => ({
          conversations: [newChat, ...conversations.filter(isSaved)],
          // At once, and only when a chat opens: a phone's list must not turn into a chat when it has been read.
          mobileNavState: { ...mobileNavState, currentView: 'detail' },
        }));
      }
      if (!isSignedIn()) return [];
      const isCurrent = nextLoad();
      set({ chatListLoading: true });
      const { items, failure, superseded } = await listChats({ isCurrent });
      if (superseded) return [];
      const { conversations, selectedConversation: open } = get();
      const saved = failure ? mergeBrokenRead(items, conversations.filter(isSaved)) : items;
      // A new chat that is being prepared, for an agent or under a name of its own, outlives the reload.
      const first = open && isNewChat(open.id) ? open : newChat;
      set(({ chatListLoaded }) => ({
        conversations: [first, ...saved],
        selectedConversation: (open && saved.find((chat) => chat.id === open.id)) ?? open,
        chatListLoading: false,
        chatListFailed: Boolean(failure),
        chatListLoaded: chatListLoaded || !failure,
      }));
      return failure ? [] : items;
    },

    async pinConversation(chatId, pinned) {
      if (!isSignedIn()) return;
      patch(chatId, { is_pinned: pinned });
      const answer = await inTurn(() => pinChat(chatId, pinned));
      if (answer.error) {
        patch(chatId, { is_pinned: !pinned });
        showGlobalErrorNotice(answer);
      }
      await get().refreshConversations(false);
    },

    async deleteConversation(chatId) {
      if (!isSignedIn()) return false;
      const before = get();
      const isIt = ({ id }: ChatConversation) => String(id) === String(chatId);
      const position = before.conversations.findIndex(isIt);
      const removed = before.conversations[position];
      const wasOpen = String(before.selectedConversationId) === String(chatId);
      set({ conversations: before.conversations.filter((chat) => chat !== removed) });
      if (wasOpen) get().addNewChat();
      const { error, status } = await deleteChat(chatId);
      // Perhaps another window was first, or only the answer was lost.
      if (error === undefined || status === 404) {
        showGlobalToast('删除会话成功', 'success');
        if (removed) get().setChatInput('', removed);
        emitCrossPlatformEvent('chat:deleted', { chatId });
        // A list that was being read meanwhile still holds it.
        const { chatListLoading, conversations } = get();
        if (chatListLoading || conversations.some(isIt)) void get().refreshConversations(false);
        return true;
      }
      showGlobalToast('删除会话失败', 'error');
      // Back at once, also where the service cannot be asked what it still has.
      if (removed && !get().conversations.some(isIt)) {
        set(({ conversations }) => ({ conversations: conversations.toSpliced(position, 0, removed) }));
      }
      if (removed && wasOpen && isNewChat(get().selectedConversationId)) select(removed);
      await get().refreshConversations(false);
      return false;
    },

    async renameConversation(chatId, name) {
      if (isNewChat(chatId)) {
        put(get().conversations.map((chat) => (isSaved(chat) ? chat : { ...chat, name })));
        return true;
      }
      const answer = await inTurn(() => renameChat(chatId, name));
      if (answer.error) {
        showGlobalErrorNotice(answer);
        return false;
      }
      patch(chatId, { name });
      // The chat that is open stays open.
      await get().refreshConversations(false);
      return true;
    },

    addNewChat(name, agentId, agentName) {
      const chat = createTempChatConversation({
        ...(name === undefined ? {} : { name }),
        agent_id: agentId ?? null,
        agent_name: agentName ?? (agentId ? (name ?? null) : null),
      });
      set(({ conversations }) => ({
        conversations: [chat, ...conversations.filter((other) => other.id !== NEW_CHAT_ID)],
      }));
      select(chat);
      leaveAddressedChat();
    },
    handleNewChat() {
      void get().refreshConversations();
      leaveAddressedChat();
    },
    onConversationSelect: select,
    handlerSelectConversationById(chatId) {
      // It belongs to the chat that is left.
      commitComposition();
      selectById(chatId);
      if (!get().conversations.some((chat) => String(chat.id) === String(chatId)))
        void get().refreshConversations(false);
    },
    onRefreshConversationLastMessage: (chatId, latest_message) =>
      patch(chatId, { latest_message, last_message_created_at: afterAll(get().conversations) }),
  };
};
