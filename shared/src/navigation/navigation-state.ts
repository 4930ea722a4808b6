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

/**
 * The navigation store: what shell and screens share about the signed-in user. Read it through a selector: it
 * changes with every typed character.
 */
export interface NavigationContextValue {
  conversations: ChatConversation[];
  selectedConversation: ChatConversation | null;
  /** -1 stands for the new chat that the service does not know yet. */
  selectedConversationId: number;
  /** The open chat's number when it stands beside another screen. */
  besideChatId: number | null;
  /** What is being written in the open chat: its draft. */
  chatInput: string;
  drafts: Drafts;
  chatListLoading: boolean;
  /** The list has been read whole at least once. */
  chatListLoaded: boolean;
  /** The last load failed; the old entries stay. */
  chatListFailed: boolean;
  conversationLoading: boolean;
  creatingNewChat: boolean;
  selectedOrgMemberUserId: string | null;
  setConversations(conversations: Change<ChatConversation[]>): void;
  setSelectedConversation(conversation: ChatConversation | null): void;
  setSelectedConversationId(id: number): void;
  /** For the open chat, unless another one is named. */
  setChatInput(text: Change<string>, chat?: ChatConversation | null): void;
  /** The text that has left the box of an unsaved chat, until that chat is there; empty when it is, or the text is back. */
  holdSentText(text: string, chat: ChatConversation | null): void;
  setCreatingNewChat(creating: boolean): void;
  setSelectedOrgMemberUserId(userId: string | null): void;
  /** Reads the list again; unless told otherwise it also opens a fresh new chat. Empty when the load failed. */
  refreshConversations(selectNew?: boolean): Promise<ChatConversation[]>;
  pinConversation(chatId: number, pinned: boolean): Promise<void>;
  deleteConversation(chatId: number): Promise<boolean>;
  /** False when the service refused the new name; the user has been told why. */
  renameConversation(chatId: number, name: string): Promise<boolean>;
  addNewChat(name?: string, agentId?: number, agentName?: string): void;
  handleNewChat(): void;
  onConversationSelect(conversation: ChatConversation): void;
  handlerSelectConversationById(chatId: number): void;
  onRefreshConversationLastMessage(chatId: number, text: string): void;

  userInfo: UserInfo | null;
  /** The user record could not be read; the last one, if any, stays. */
  userInfoFailed: boolean;
  avatarBlobUrl: string | null;
  refreshUserInfo(withAvatar?: boolean): Promise<UserInfo | null>;
  setUserInfo(userInfo: UserInfo | null): void;
  clearAvatarBlobUrl(): void;

  files: UserFile[];
  fileLoading: boolean;
  /** The last load failed; the old entries stay. */
  fileListFailed: boolean;
  selectedFile: UserFile | null;
  relatedFiles: UserFile[];
  refreshFiles(): Promise<UserFile[]>;
  refreshRelatedInfo(): Promise<void>;
  deleteFile(id: number): Promise<boolean>;
  onFileSelect(file: UserFile | null): void;

  isFavoriteMode: boolean;
  setIsFavoriteMode(on: boolean): void;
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
  /** False when the service refused: the group stays. */
  handleDeleteGroup(id: number): Promise<boolean>;
  createMessageFavorite(chatId: number, messageIds: (number | string)[], name: string): Promise<boolean>;

  notification: LatestNotification | null;
  notificationLoaded: boolean;
  refreshNotification(): Promise<void>;
  readCurrentNotification(): Promise<void>;
  versionList: AppVersionItem[];
  hasNewVersion: boolean;
  refreshVersions(): Promise<void>;

  mobileNavState: MobileNavState;
  /** Only the given fields change. */
  setMobileNavState(state: Change<Partial<MobileNavState>, MobileNavState>): void;
  handleMobileConversationSelect(conversation: ChatConversation): void;
  handleMobileTabPress(tab: string): void;
  profileMenuItems: unknown[];
  selectedProfileItem: unknown;
  onProfileItemSelect(item: unknown): void;

  getPreBuildPrompt(label: string): string;
  getFileIcon(extension: string): string;
  getAvatarBackgroundColor(text: string): string;
  /** False when the text did not reach the clipboard. */
  copyTextUsingWebAPI(text: string): Promise<boolean>;
}
