/** A chat as the service returns it. */
export interface ChatConversation {
  /** -1 is the new chat, which the service does not know yet; 0 counts as new too. */
  id: number;
  name?: string;
  created_at?: string;
  updated_at?: string;
  last_message_created_at?: string;
  latest_message?: string | null;
  is_pinned?: boolean;
  user_id?: string;
  agent_id?: number | null;
  agent_name?: string | null;
  agent_type?: string | null;
  agent_avatar_url?: string | null;
  inquirer_name?: string | null;
  inquirer_position?: string | null;
  inquirer_company_name?: string | null;
  inquirer_country?: string | null;
  company_name?: string | null;
  prospect_company_count?: number;
  report_count?: number;
  chat_card_id?: number | null;
  chat_card_name?: string | null;
  /** Replaces a missing `chat_card_name`. */
  chat_card_title?: string | null;
  isGroup?: boolean;
  contacts_auto_approve_before?: string | null;
  contacts_auto_reject_before?: string | null;
  background_check_auto_approve_before?: string | null;
  background_check_auto_reject_before?: string | null;
}

export interface UserInfo {
  user_id: string;
  nickname?: string | null;
  username?: string | null;
  email?: string | null;
  phone?: string | null;
  /** Object path in the storage bucket "avatars". */
  avatar?: string | null;
  member_type?: number | null;
  member_expired?: boolean | null;
  member_expire_at?: string | null;
  org_id?: number | null;
  org_name?: string | null;
  org_status?: string | null;
  org_role?: string | null;
  user_role?: string | null;
  first_accessed?: boolean | null;
  wechat_unionid?: string | null;
  wechat_nickname?: string | null;
  created_at?: string;
}

export interface UserFile {
  id: number;
  /** The storage path. */
  key?: string | null;
  created_at?: string;
  chat_id?: number | null;
  chat_name?: string | null;
  user_id?: string;
  favorite_item_id?: number | null;
  meta?: { file_name?: string; [field: string]: unknown } | null;
}

export interface FavoriteGroup {
  id: number;
  name: string;
  meta?: { chat_id?: number; type?: string } | null;
}

export interface LatestNotification {
  id: number;
  title: string;
  content?: string | null;
  image_url?: string | null;
  button_text?: string | null;
  button_url?: string | null;
  button_action?: string | null;
  /** 1 means active. */
  status: number;
  is_read: boolean;
}

export interface AppVersionItem {
  /** If missing, `version` identifies the release. */
  id?: number | null;
  version: string;
  created_at: string;
  changelog?: string | null;
}

export interface MobileNavState {
  showBottomNav: boolean;
  showConversationDetail: boolean;
  showFileDetail: boolean;
  currentView: 'list' | 'detail' | 'menu';
}
