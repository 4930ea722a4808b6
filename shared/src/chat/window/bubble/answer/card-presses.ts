import { getScreenInfo } from '@/design/theme';
import { resolveTendataCompanyName } from '@/design/values/customs-record';
import { emitCrossPlatformEvent } from '@/platform/events';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import type { ChatMessage } from '../../../types';
import type { ChatView } from '../../chat-view';
import { numberOf, textOf } from '../text-of';
import type { AnswerItem } from './anchors';

const isPhoneLayout = (): boolean => {
  const { isMobile, isMobileWeb } = getScreenInfo(window.innerWidth, window.innerHeight);
  return isMobile || isMobileWeb;
};

/** Opens what a result card stands for: beside the chat on the desktop, as a screen on a phone. */
export function openResult(item: AnswerItem, message: ChatMessage, view: ChatView): void {
  const chatId = message.chat_id ?? view.chatId;
  const onPhone = isPhoneLayout();
  const isShared = view.mode === 'sharing' && onPhone;
  switch (item.kind) {
    case 'report': {
      const { key, name } = item.action;
      emitCrossPlatformEvent('chat:reportPreviewOpen', {
        chatId,
        mid: String(message.id),
        ...(key ? { reportKey: key } : {}),
        ...(name ? { reportName: name } : {}),
      });
      return;
    }
    case 'chat_card': {
      const chatCardId = numberOf(item.action.card.id);
      const chatCardName = textOf(item.action.card.title);
      if (isShared && view.onOpenSharingProspects) view.onOpenSharingProspects();
      else if (onPhone) {
        const params = { chatCardId: String(chatCardId), chatId: String(chatId), name: chatCardName };
        navigation.navigate(NAVIGATION_ROUTES.CUSTOMER_CHAT_CARD, { params });
      } else emitCrossPlatformEvent('chat:chatCardSidebarOpen', { chatId, chatCardId, chatCardName });
      return;
    }
    case 'company_basic': {
      const { id: companyId, display_name, title = '' } = item.action.companyBasic;
      if (isShared && view.onOpenSharingCompanyDetail) view.onOpenSharingCompanyDetail(companyId);
      else if (onPhone) {
        const params = { companyId: String(companyId), chatId: String(chatId) };
        navigation.navigate(NAVIGATION_ROUTES.CUSTOMER_COMPANY_DETAIL_IN_CHAT, { params });
      } else {
        emitCrossPlatformEvent('chat:companyBasicDetailOpen', {
          chatId,
          companyId,
          title: display_name || title,
        });
      }
      return;
    }
    case 'tendata':
      emitCrossPlatformEvent('chat:tendataSidebarOpen', {
        chatId,
        messageId: String(message.id),
        title: `${resolveTendataCompanyName(item.action)}的海关数据`,
      });
      return;
    case 'interrupt':
  }
}
