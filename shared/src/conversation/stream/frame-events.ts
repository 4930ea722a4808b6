import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import { isWebAndDesktop } from '@/platform/platform';
import { textOrEmpty } from '@/platform/read-value';
import { parseMessageAction } from '../results/actions';
import type { ChatMessage } from '../types';
import { findLastMessage } from '../messages/find-message';
import { readCardUpdate, readCustomsRecords } from './apply-result-frame';
import { asRecord, type Frame } from './frame';
import {
  buildCompanyBasicFromSsePayload,
  CHAT_CARD_COMPLETED_STATUS,
  getChatCardMetaFromActions,
  hasReportAction,
} from './write-actions';

const UNTITLED_CARD = '潜客列表';
const GENERATION_FAILED = '内容生成失败，请重试';
const CONTENT_VIOLATION = '内容违规，请检查您输入的图像或文本';

/** Emits events for other screens after a frame has been applied. Shows errors that no message can show. */
export function emitFrameEvents(frame: Frame, before: ChatMessage[], after: ChatMessage[]): void {
  const { mid, v } = frame;
  const chatId = Number(frame.cid ?? frame.chatId);
  const find = (messages: ChatMessage[]) => messages[findLastMessage(messages, frame.target)];
  switch (frame.type) {
    case 'interrupt':
      // The steps before the question may have cost points: reloads the balance.
      return emitCrossPlatformEvent('credit_done', {});
    case 'e':
    case 'violation':
      // The error occurred before there was an answer to show it.
      if ((find(after)?.type ?? 'USER') !== 'USER') return undefined;
      return frame.type === 'e'
        ? showGlobalErrorNotice({ description: textOrEmpty(v) }, { fallback: GENERATION_FAILED })
        : showGlobalToast(CONTENT_VIOLATION, 'error');
    case 'title': {
      const title = textOrEmpty(v);
      if (title && frame.c_id)
        emitCrossPlatformEvent('chat:titleUpdated', { chatId: Number(frame.c_id), title });
      return undefined;
    }
    case 'rc':
      if (hasReportAction(find(after)?.actions) && !hasReportAction(find(before)?.actions)) {
        emitCrossPlatformEvent('chat:reportPreviewOpen', {
          chatId: frame.chatId,
          mid: String(frame.target),
          byAnswer: true,
        });
      }
      return undefined;
    case 'chat_card': {
      const card = asRecord(v);
      if (mid === undefined || !card) return undefined;
      return emitCardUpdate(chatId, Number(card['id']), textOrEmpty(card['title']));
    }
    case 'chat_card_update': {
      const update = readCardUpdate(frame);
      if (mid === undefined || !update) return undefined;
      const earlier = getChatCardMetaFromActions(find(before)?.actions, update.id);
      emitCardUpdate(chatId, update.id, update.title?.trim() || earlier?.title || '');
      const isNewlyFinished =
        update.status === CHAT_CARD_COMPLETED_STATUS && earlier?.status !== CHAT_CARD_COMPLETED_STATUS;
      if (!isNewlyFinished) return undefined;
      return emitCrossPlatformEvent('chat:chatCardSidebarOpen', {
        chatId,
        chatCardId: update.id,
        chatCardName: update.title?.trim() || earlier?.title || UNTITLED_CARD,
        byAnswer: true,
      });
    }
    case 'company_basic': {
      const company = mid === undefined ? null : buildCompanyBasicFromSsePayload(v, chatId, mid);
      if (company) emitCrossPlatformEvent('customer:refreshCompanyBasic', { id: company.id });
      return undefined;
    }
    case 'tendata': {
      const customs = mid === undefined ? null : readCustomsRecords(frame);
      const action = find(after)
        ?.actions?.map(parseMessageAction)
        .find((candidate) => candidate?.type === 'tendata');
      if (!customs || !action || !isWebAndDesktop()) return undefined;
      const title = customs.companyName ? `${customs.companyName}的海关数据` : '海关数据';
      return emitCrossPlatformEvent('chat:tendataSidebarOpen', {
        chatId,
        messageId: String(mid),
        title,
        action,
      });
    }
    default:
      return undefined;
  }
}

function emitCardUpdate(chatId: number, chatCardId: number, title: string): void {
  if (!(chatCardId > 0)) return emitCrossPlatformEvent('customer:refreshCompanies', {});
  emitCrossPlatformEvent('customer:refreshCompanies', { chatCardId });
  emitCrossPlatformEvent('chat:chatCardMetadataSync', {
    chatId,
    chatCardId,
    chatCardName: title || UNTITLED_CARD,
  });
}
