import { resolveTendataCompanyName } from '@/design/values/customs-record';
import { emitCrossPlatformEvent } from '@/platform/events';
import type { ChatMessage } from '@/conversation/types';
import type { ChatView } from '../../chat-view';
import { numberOrZero, textOrEmpty } from '@/platform/read-value';
import type { AnswerItem } from './anchors';

export type Result = Exclude<AnswerItem, { kind: 'interrupt' }>;

/** Opens the target of a result card in the side panel. On phones, the preview of an example shows its companies itself. */
export function openResult(item: Result, message: ChatMessage, view: ChatView): void {
  const chatId = message.chat_id ?? view.chatId;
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
      const chatCardId = numberOrZero(item.action.card.id);
      const chatCardName = textOrEmpty(item.action.card.title);
      if (view.onOpenSharingProspects) view.onOpenSharingProspects();
      else emitCrossPlatformEvent('chat:chatCardSidebarOpen', { chatId, chatCardId, chatCardName });
      return;
    }
    case 'company_basic': {
      const { id: companyId, display_name, title: companyTitle = '' } = item.action.companyBasic;
      const title = display_name || companyTitle;
      if (view.onOpenSharingCompanyDetail) view.onOpenSharingCompanyDetail(companyId);
      else
        emitCrossPlatformEvent('chat:companyBasicDetailOpen', { chatId, companyId, title, analysis: true });
      return;
    }
    case 'tendata':
      emitCrossPlatformEvent('chat:tendataSidebarOpen', {
        chatId,
        messageId: String(message.id),
        title: `${resolveTendataCompanyName(item.action)}的海关数据`,
      });
  }
}
