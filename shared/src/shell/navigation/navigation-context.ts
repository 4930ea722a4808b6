import { createStoreContext } from '@/platform/store-context';
import type {
  AppVersionItem,
  ChatConversation,
  FavoriteGroup,
  LatestNotification,
  MobileNavState,
  UserFile,
  UserInfo,
} from './types';

type Change<Value> = Value | ((current: Value) => Value);

/**
 * The navigation store: what shell and screens share about the signed-in user. Read it through a selector: it
 * changes with every typed character.
 */
export interface NavigationContextValue {
  conversations: ChatConversation[];
  selectedConversation: ChatConversation | null;
  /** -1 stands for the new chat that the service does not know yet. */
  selectedConversationId: number;
  chatInput: string;
  chatListLoading: boolean;
  /** The last load failed; the old entries stay. */
  chatListFailed: boolean;
  conversationLoading: boolean;
  creatingNewChat: boolean;
  selectedOrgMemberUserId: string | null;
  setConversations(conversations: Change<ChatConversation[]>): void;
  setSelectedConversation(conversation: ChatConversation | null): void;
  setSelectedConversationId(id: number): void;
  setChatInput(text: Change<string>): void;
  setCreatingNewChat(creating: boolean): void;
  setSelectedOrgMemberUserId(userId: string | null): void;
  refreshConversations(selectNew?: boolean): Promise<ChatConversation[]>;
  pinConversation(chatId: number, pinned: boolean): Promise<void>;
  deleteConversation(chatId: number): Promise<boolean>;
  /** False when the service refused the new name. */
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
  refreshUserInfo(): Promise<UserInfo | null>;

  files: UserFile[];
  fileLoading: boolean;
  selectedFile: UserFile | null;
  relatedFiles: UserFile[];
  refreshFiles(): Promise<UserFile[]>;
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
  refreshFavoriteGroups(): Promise<void>;
  /** False when the service refused: the group stays. */
  handleDeleteGroup(id: number): Promise<boolean>;
  createMessageFavorite(chatId: number, messageIds: number[], name: string): Promise<boolean>;

  notification: LatestNotification | null;
  notificationLoaded: boolean;
  readCurrentNotification(): Promise<void>;
  versionList: AppVersionItem[];
  hasNewVersion: boolean;

  mobileNavState: MobileNavState;
  setMobileNavState(state: Change<MobileNavState>): void;

  getPreBuildPrompt(label: string): string;
  getFileIcon(extension: string): string;
  getAvatarBackgroundColor(text: string): string;
  handleCopy(text: string): Promise<boolean>;
}

export const navigationContext = createStoreContext<NavigationContextValue>(
  'useNavigationContext must be used within a NavigationProvider',
);
export const useNavigationContext = navigationContext.useContext;
