import type { ChatConversation, MobileNavState, UserFile } from '@/navigation/types';
import type { PhoneTab } from '@/routing/router';

interface PhoneDetail {
  tab: PhoneTab | null;
  view: MobileNavState['currentView'];
  chat: ChatConversation | null;
  file: UserFile | null;
}

/** The title in the header of a phone-wide detail. */
export function phoneDetailTitle({ tab, view, chat, file }: PhoneDetail): string {
  if (tab === 'chat') {
    if (view === 'menu') return '对话信息';
    return chat?.name || chat?.inquirer_name || `对话${chat?.id ?? ''}`;
  }
  if (tab === 'profile') return '我的';
  if (tab === 'file') return file?.meta?.file_name || `文件${file?.id ?? ''}`;
  return '详情';
}

/** The state after a press on back: from the menu to the detail, from there to the list. */
export const phoneStateAfterBack = (view: MobileNavState['currentView']): MobileNavState => ({
  showBottomNav: view !== 'menu',
  showConversationDetail: view === 'menu',
  showFileDetail: false,
  currentView: view === 'menu' ? 'detail' : 'list',
});
