import type { Change } from '@/platform/change';
import type { Drafts } from './drafts';
import type {
  AppVersionItem,
  ChatConversation,
  FavoriteGroup,
  LatestNotification,
  MobileNavState,
  UserFile,
  UserInfo,
} from './types';

/** The list of chats, and the open chat with its draft. */
export interface ChatsSlice {
  conversations: ChatConversation[];
  selectedConversation: ChatConversation | null;
  /** -1 is the new chat, which the service does not know yet. */
  selectedConversationId: number;
  /** Counts the new chats that the user has opened, because they all have the same id. */
  newChatNumber: number;
  /** The open chat's id while it is open beside another screen. */
  besideChatId: number | null;
  /** The draft of the open chat. */
  chatInput: string;
  drafts: Drafts;
  chatListLoading: boolean;
  /** The complete list has been read at least once. */
  chatListLoaded: boolean;
  /** The last load failed; the old entries stay. */
  chatListFailed: boolean;
  /** Always false; no screen uses it. */
  conversationLoading: boolean;
  /** The chat of a first message is being created. */
  creatingNewChat: boolean;
  /** The member whose data an administrator has chosen to see. */
  selectedOrgMemberUserId: string | null;
  setConversations(conversations: Change<ChatConversation[]>): void;
  setSelectedConversation(conversation: ChatConversation | null): void;
  setSelectedConversationId(id: number): void;
  /** Sets the draft of `chat`; default is the open chat. */
  setChatInput(text: Change<string>, chat?: ChatConversation | null): void;
  /**
   * Stores text that was sent in an unsaved chat until the service has created the chat. An empty text
   * removes it.
   */
  saveSentText(text: string, chat: ChatConversation | null): void;
  setCreatingNewChat(creating: boolean): void;
  setSelectedOrgMemberUserId(userId: string | null): void;
  /**
   * Reads the list again and, by default, opens an empty new chat. With the id of a chat that has changed, reads the list only
   * down to that chat. Returns an empty list after a failure, or if a newer reading has replaced this one.
   */
  refreshConversations(selectNew?: boolean, changedId?: number): Promise<ChatConversation[]>;
  pinConversation(chatId: number, pinned: boolean): Promise<void>;
  deleteConversation(chatId: number): Promise<boolean>;
  /** Returns false after a failure, which the user has seen. */
  renameConversation(chatId: number, name: string): Promise<boolean>;
  addNewChat(name?: string, agentId?: number, agentName?: string): void;
  handleNewChat(): void;
  onConversationSelect(conversation: ChatConversation): void;
  handlerSelectConversationById(chatId: number): void;
  onRefreshConversationLastMessage(chatId: number, text: string): void;
}

export interface UserSlice {
  userInfo: UserInfo | null;
  /** The last load of the user record failed; the previous record stays. */
  userInfoFailed: boolean;
  avatarBlobUrl: string | null;
  refreshUserInfo(withAvatar?: boolean): Promise<UserInfo | null>;
  setUserInfo(userInfo: UserInfo | null): void;
  clearAvatarBlobUrl(): void;
}

export interface FilesSlice {
  files: UserFile[];
  fileLoading: boolean;
  /** The last load failed; the old entries stay. */
  fileListFailed: boolean;
  selectedFile: UserFile | null;
  relatedFiles: UserFile[];
  /**
   * Returns the list, or its first pages as soon as they contain a wanted file; the rest is read meanwhile. After a failure, or if
   * a newer reading has replaced this one, returns an empty list.
   */
  refreshFiles(isWanted?: (file: UserFile) => boolean): Promise<UserFile[]>;
  refreshRelatedInfo(): Promise<void>;
  deleteFile(id: number): Promise<boolean>;
  onFileSelect(file: UserFile | null): void;
}

export interface FavouritesSlice {
  /** Whether saved favourites are open instead of the chat. */
  isFavoriteMode: boolean;
  setIsFavoriteMode(on: boolean): void;
  /** Whether the user is selecting messages of the open chat for a new favourite. */
  chatFavoriteMode: boolean;
  setChatFavoriteMode(on: boolean): void;
  selectedMessages: (number | string)[];
  setSelectedMessages(ids: Change<(number | string)[]>): void;
  selectedGroupId: number | null;
  setSelectedGroupId(id: number | null): void;
  favoriteChatGroups: FavoriteGroup[];
  setFavoriteChatGroups(groups: Change<FavoriteGroup[]>): void;
  favoriteGroupsLoading: boolean;
  /** The last load failed; the old groups stay. */
  favoriteGroupsFailed: boolean;
  refreshFavoriteGroups(): Promise<void>;
  /** Returns false after a failure; the group stays. */
  handleDeleteGroup(id: number): Promise<boolean>;
  createMessageFavorite(chatId: number, messageIds: (number | string)[], name: string): Promise<boolean>;
}

export interface NoticeSlice {
  notification: LatestNotification | null;
  notificationLoaded: boolean;
  refreshNotification(): Promise<void>;
  readCurrentNotification(): Promise<void>;
}

export interface VersionsSlice {
  versionList: AppVersionItem[];
  hasNewVersion: boolean;
  /** Returns false if the versions could not be read. */
  refreshVersions(): Promise<boolean>;
}

export interface PhoneSlice {
  mobileNavState: MobileNavState;
  /** Changes only the given fields. */
  setMobileNavState(state: Change<Partial<MobileNavState>, MobileNavState>): void;
  handleMobileConversationSelect(conversation: ChatConversation): void;
  handleMobileTabPress(tab: string): void;

  // No screen uses the following.
  profileMenuItems: unknown[];
  selectedProfileItem: unknown;
  onProfileItemSelect(item: unknown): void;
}

interface Helpers {
  getPreBuildPrompt(label: string): string;
  getFileIcon(extension: string): string;
  getAvatarBackgroundColor(text: string): string;
  /** Returns false if copying failed. */
  copyTextUsingWebAPI(text: string): Promise<boolean>;
}

/**
 * The state that the shell and the screens share about the signed-in user. Use a selector, because it changes
 * with every typed character.
 */
export type NavigationContextValue = ChatsSlice &
  UserSlice &
  FilesSlice &
  FavouritesSlice &
  NoticeSlice &
  VersionsSlice &
  PhoneSlice &
  Helpers;
