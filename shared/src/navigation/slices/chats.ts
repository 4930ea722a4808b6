import { randomUuid } from '@/core/random-id';
import { commitComposition, hasOpenComposition } from '@/design/controls/input/composition';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { applyChange } from '@/platform/change';
import { emitCrossPlatformEvent } from '@/platform/events';
import { latestRun } from '@/platform/latest-run';
import { readUtc } from '@/platform/time';
import { buildChatRoute, isChatLocation, readChatIdFromWindow } from '@/routing/chat-link';
import { navigation } from '@/routing/navigation';
import { deleteChat, listChats, pinChat, renameChat } from '../api';
import { draftKey, sentTextKey, withDraft } from '../drafts';
import { createTempChatConversation, isNewChat, NEW_CHAT_ID } from '../new-chat';
import { mergeBrokenRead } from '@/core/http';
import { filesOfChat } from '../files-of-chat';
import type { ChatsSlice } from '../navigation-state';
import type { CreateSlice } from '../slice';
import type { ChatConversation } from '../types';

/** A new chat opened before the list is loaded replaces the chat in the address. */
function leaveAddressedChat(): void {
  if (isChatLocation() && readChatIdFromWindow())
    navigation.navigate(buildChatRoute(NEW_CHAT_ID), { replace: true });
}

const isSaved = (chat: ChatConversation): boolean => !isNewChat(chat.id);

/**
 * Returns the current time, but later than all chats. If the computer's clock is slow, the chat just used
 * would otherwise move down.
 */
function latestTime(chats: readonly ChatConversation[]): string {
  const times = chats.filter(isSaved).map((chat) => readUtc(chat.last_message_created_at)?.getTime() ?? 0);
  return new Date(Math.max(Date.now(), ...times.map((time) => time + 1))).toISOString();
}

/** Returns the chats read from the service, except for changes and deletions made here since the request. */
function withLocalChanges(
  read: readonly ChatConversation[],
  atRequest: readonly ChatConversation[],
  now: readonly ChatConversation[],
): ChatConversation[] {
  const present = new Set(now);
  const changedIds = new Set(atRequest.filter((chat) => !present.has(chat)).map(({ id }) => id));
  const localById = new Map(now.map((chat) => [chat.id, chat]));
  return read.flatMap((chat) => {
    const local = localById.get(chat.id);
    if (changedIds.has(chat.id)) return local ?? [];
    // An unchanged record keeps its identity, so that its row does not re-render.
    return local && JSON.stringify(local) === JSON.stringify(chat) ? local : chat;
  });
}

/** The list of chats, with the unsaved new chat always first, and the selected chat. */
export const createChatSlice: CreateSlice<ChatsSlice> = ({ set, get, isSignedIn }) => {
  const listLoad = latestRun();
  const windowId = randomUuid();
  /** What the running load has to read, including what the loads that it replaced were started for. */
  let changedIds: Set<number> | 'all' = new Set();
  /** Chats that are deleted or being deleted. A list that was read before still contains them. */
  const deletedIds = new Set<string>();
  const isKept = ({ id }: ChatConversation) => !deletedIds.has(String(id));
  let queue: Promise<unknown> = Promise.resolve();
  /** Sends renames and pins in order, so that the last one wins. */
  const runInOrder = <Result>(change: () => Promise<Result>): Promise<Result> => {
    const result = queue.then(change);
    queue = result;
    return result;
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
  const selectNewChat = (chat: ChatConversation) => {
    set(({ newChatNumber }) => ({ newChatNumber: newChatNumber + 1 }));
    select(chat);
  };
  /** Also works for chats that are not in the list; the next load completes their record. */
  const selectById = (id: number) =>
    select(get().conversations.find((chat) => String(chat.id) === String(id)) ?? { id });

  /** Replaces the list and updates the record of the open chat from it. */
  const setChats = (conversations: ChatConversation[]) =>
    set(({ selectedConversation: open }) => ({
      conversations,
      selectedConversation: (open && conversations.find((chat) => chat.id === open.id)) ?? open,
    }));
  const patch = (id: number, fields: Partial<ChatConversation>) =>
    setChats(
      get().conversations.map((chat) => (String(chat.id) === String(id) ? { ...chat, ...fields } : chat)),
    );

  /** A long list shows its first page at once, and the rest together. */
  const showFirstPage = (chats: ChatConversation[]) => {
    const { conversations } = get();
    if (!conversations.some(isSaved)) setChats([...conversations, ...chats.filter(isKept)]);
  };

  const openNewChat = () => {
    const chat = createTempChatConversation();
    selectNewChat(chat);
    set(({ conversations, mobileNavState }) => ({
      conversations: [chat, ...conversations.filter(isSaved)],
      // Only set when a chat opens. On phones, the list must not turn into a chat after loading.
      mobileNavState: { ...mobileNavState, currentView: 'detail' },
    }));
  };

  const firstChat = createTempChatConversation();
  return {
    conversations: [firstChat],
    selectedConversation: firstChat,
    selectedConversationId: NEW_CHAT_ID,
    newChatNumber: 0,
    besideChatId: null,
    chatInput: '',
    drafts: {},
    chatListLoading: false,
    chatListLoaded: false,
    chatListFailed: false,
    conversationLoading: false,
    creatingNewChat: false,
    selectedOrgMemberUserId: null,
    setConversations: (change) => setChats(applyChange(change, get().conversations)),
    setSelectedConversation(chat) {
      // An update of the open chat's record does not select it again, so it stays beside its screen.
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
        const text = applyChange(change, drafts[key] ?? '');
        return {
          drafts: withDraft(drafts, key, text),
          ...(key === draftKey(selectedConversation) ? { chatInput: text } : {}),
        };
      }),
    saveSentText: (text, chat) =>
      set(({ drafts }) => ({ drafts: withDraft(drafts, sentTextKey(chat, windowId), text) })),
    setCreatingNewChat: (creatingNewChat) => set({ creatingNewChat }),
    setSelectedOrgMemberUserId(userId) {
      // Otherwise the user's own chat would be left: it counts as a colleague's until the user record is loaded.
      if (userId === get().selectedOrgMemberUserId) return;
      set({ selectedOrgMemberUserId: userId });
      const { selectedConversation, userInfo, besideChatId } = get();
      const owner = selectedConversation?.user_id;
      // Otherwise the chat screen would show a colleague's read-only chat under another member's name.
      if (owner && owner !== userId && owner !== userInfo?.user_id && besideChatId === null)
        select(createTempChatConversation());
    },

    async refreshConversations(selectNew = true, changedId) {
      if (selectNew) openNewChat();
      if (!isSignedIn()) return [];
      const isCurrent = listLoad.start();
      if (changedId === undefined || !get().chatListLoaded) changedIds = 'all';
      else if (changedIds !== 'all') changedIds.add(changedId);
      const wanted = changedIds === 'all' ? null : [...changedIds];
      const atRequest = get().conversations;
      set({ chatListLoading: true });
      const { items, failure, superseded } = await listChats({
        isCurrent,
        onPage: showFirstPage,
        ...(wanted && { isEnough: (chats) => wanted.every((id) => chats.some((chat) => chat.id === id)) }),
      });
      if (superseded) return [];
      changedIds = new Set();
      const { conversations, selectedConversation: open } = get();
      const read = withLocalChanges(items.filter(isKept), atRequest, conversations);
      const saved = failure || wanted ? mergeBrokenRead(read, conversations.filter(isSaved)) : read;
      // A new chat with an agent or a name stays after the reload.
      const first = open && isNewChat(open.id) ? open : createTempChatConversation();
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
      const response = await runInOrder(() => pinChat(chatId, pinned));
      if (response.error) {
        patch(chatId, { is_pinned: !pinned });
        showGlobalErrorNotice(response);
      }
      await get().refreshConversations(false);
    },

    async deleteConversation(chatId) {
      if (!isSignedIn()) return false;
      const before = get();
      const isDeletedChat = ({ id }: ChatConversation) => String(id) === String(chatId);
      const position = before.conversations.findIndex(isDeletedChat);
      const removed = before.conversations[position];
      const wasOpen = String(before.selectedConversationId) === String(chatId);
      deletedIds.add(String(chatId));
      set({ conversations: before.conversations.filter((chat) => chat !== removed) });
      if (wasOpen) get().addNewChat();
      const { error } = await deleteChat(chatId);
      if (error === undefined) {
        showGlobalToast('删除会话成功', 'success');
        if (removed) get().setChatInput('', removed);
        emitCrossPlatformEvent('chat:deleted', { chatId });
        return true;
      }
      deletedIds.delete(String(chatId));
      showGlobalToast('删除会话失败', 'error');
      // Restores the chat at once, even if the list cannot be read.
      if (removed && !get().conversations.some(isDeletedChat)) {
        set(({ conversations }) => ({ conversations: conversations.toSpliced(position, 0, removed) }));
      }
      const { selectedConversationId, chatInput, creatingNewChat } = get();
      // The user may have begun to write in the new chat.
      const isUnused =
        isNewChat(selectedConversationId) && !chatInput && !hasOpenComposition() && !creatingNewChat;
      if (removed && wasOpen && isUnused) select(removed);
      await get().refreshConversations(false);
      return false;
    },

    async renameConversation(chatId, name) {
      if (isNewChat(chatId)) {
        setChats(get().conversations.map((chat) => (isSaved(chat) ? chat : { ...chat, name })));
        return true;
      }
      const response = await runInOrder(() => renameChat(chatId, name));
      if (response.error) {
        showGlobalErrorNotice(response);
        return false;
      }
      patch(chatId, { name });
      // `false`: does not open a new chat. The dialog does not wait for the list.
      void get().refreshConversations(false);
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
      selectNewChat(chat);
      leaveAddressedChat();
    },
    handleNewChat() {
      // A reading that runs already is not started again.
      if (get().chatListLoading) openNewChat();
      else void get().refreshConversations();
      leaveAddressedChat();
    },
    onConversationSelect: select,
    handlerSelectConversationById(chatId) {
      // Unfinished IME input belongs to the previous chat.
      commitComposition();
      selectById(chatId);
      if (!get().conversations.some((chat) => String(chat.id) === String(chatId)))
        void get().refreshConversations(false);
    },
    onRefreshConversationLastMessage: (chatId, latest_message) =>
      patch(chatId, { latest_message, last_message_created_at: latestTime(get().conversations) }),
  };
};
