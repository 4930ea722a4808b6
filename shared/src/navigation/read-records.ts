import { flag, listOf, number, record, text } from '@/core/http/read-record';
import type {
  AppVersionItem,
  ChatConversation,
  FavoriteGroup,
  LatestNotification,
  UserFile,
  UserInfo,
} from './types';

/** Parsers for the sidebar's records. An invalid chat or file is left out instead of failing the list. */

export const readChatRecord = record<ChatConversation>(
  {
    id: number,
    name: text,
    created_at: text,
    updated_at: text,
    last_message_created_at: text,
    latest_message: text,
    is_pinned: flag,
    user_id: text,
    agent_id: number,
    agent_name: text,
    agent_type: text,
    agent_avatar_url: text,
    inquirer_name: text,
    inquirer_position: text,
    inquirer_company_name: text,
    inquirer_country: text,
    company_name: text,
    prospect_company_count: number,
    report_count: number,
    chat_card_id: number,
    chat_card_name: text,
    chat_card_title: text,
    isGroup: flag,
    contacts_auto_approve_before: text,
    contacts_auto_reject_before: text,
    background_check_auto_approve_before: text,
    background_check_auto_reject_before: text,
  },
  { required: ['id'] },
);
export const readChats = listOf(readChatRecord);

export const readFiles = listOf(
  record<UserFile>(
    {
      id: number,
      key: text,
      created_at: text,
      chat_id: number,
      chat_name: text,
      user_id: text,
      favorite_item_id: number,
      meta: record<NonNullable<UserFile['meta']>>({ file_name: text }),
    },
    { required: ['id'] },
  ),
);

export const readFavoriteGroups = listOf(
  record<FavoriteGroup>(
    {
      id: number,
      name: text,
      meta: record<NonNullable<FavoriteGroup['meta']>>({ chat_id: number, type: text }),
    },
    { required: ['id', 'name'] },
  ),
);

export const readVersions = listOf(
  record<AppVersionItem>(
    { id: number, version: text, created_at: text, changelog: text },
    { required: ['version'] },
  ),
);

export const readNotification = record<LatestNotification>(
  {
    id: number,
    title: text,
    content: text,
    image_url: text,
    button_text: text,
    button_url: text,
    button_action: text,
    status: number,
    is_read: flag,
  },
  { required: ['id', 'title'] },
);

export const readUser = record<UserInfo>({
  user_id: text,
  nickname: text,
  username: text,
  email: text,
  phone: text,
  avatar: text,
  member_type: number,
  member_expired: flag,
  member_expire_at: text,
  org_id: number,
  org_name: text,
  org_status: text,
  org_role: text,
  user_role: text,
  first_accessed: flag,
  wechat_unionid: text,
  wechat_nickname: text,
  created_at: text,
});
