import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import { isWebAndDesktop } from '@/platform/platform';
import { textOrEmpty } from '@/platform/read-value';
import { parseMessageAction } from '../results/actions';
import type { ChatMessage } from '../types';
import { findLastMessageIndex } from '../messages/find-message';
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
  const resultChatId = Number(frame.cid ?? frame.chatId);
  const earlierAnswer = before[findLastMessageIndex(before, frame.target)];
  const answer = after[findLastMessageIndex(after, frame.target)];
  switch (frame.type) {
    case 'interrupt':
      // The steps before the question may have cost points: reloads the balance.
      emitCrossPlatformEvent('credit_done', {});
      break;
    case 'e':
    case 'violation':
      if (answer && answer.type !== 'USER') break;
      // The error occurred before there was an answer to show it.
      if (frame.type === 'violation') showGlobalToast(CONTENT_VIOLATION, 'error');
      else showGlobalErrorNotice({ description: textOrEmpty(v) }, { fallback: GENERATION_FAILED });
      break;
    case 'title': {
      const title = textOrEmpty(v);
      if (title && frame.c_id)
        emitCrossPlatformEvent('chat:titleUpdated', { chatId: Number(frame.c_id), title });
      break;
    }
    case 'rc':
      // The first text of a report.
      if (hasReportAction(answer?.actions) && !hasReportAction(earlierAnswer?.actions))
        emitCrossPlatformEvent('chat:reportPreviewOpen', {
          chatId: frame.chatId,
          mid: String(frame.target),
          byAnswer: true,
        });
      break;
    case 'chat_card': {
      const card = asRecord(v);
      if (mid !== undefined && card)
        emitCardUpdate(resultChatId, Number(card['id']), textOrEmpty(card['title']) || UNTITLED_CARD);
      break;
    }
    case 'chat_card_update': {
      const update = readCardUpdate(frame);
      if (mid === undefined || !update) break;
      const earlier = getChatCardMetaFromActions(earlierAnswer?.actions, update.id);
      const title = update.title?.trim() || earlier?.title || UNTITLED_CARD;
      emitCardUpdate(resultChatId, update.id, title);
      const wasCompleted = earlier?.status === CHAT_CARD_COMPLETED_STATUS;
      if (update.status === CHAT_CARD_COMPLETED_STATUS && !wasCompleted)
        emitCrossPlatformEvent('chat:chatCardSidebarOpen', {
          chatId: resultChatId,
          chatCardId: update.id,
          chatCardName: title,
          byAnswer: true,
        });
      break;
    }
    case 'company_basic': {
      const company = mid === undefined ? null : buildCompanyBasicFromSsePayload(v, resultChatId, mid);
      if (company) emitCrossPlatformEvent('customer:refreshCompanyBasic', { id: company.id });
      break;
    }
    case 'tendata': {
      const customs = mid === undefined ? null : readCustomsRecords(frame);
      const action = answer?.actions?.map(parseMessageAction).find((one) => one?.type === 'tendata');
      if (customs && action && isWebAndDesktop())
        emitCrossPlatformEvent('chat:tendataSidebarOpen', {
          chatId: resultChatId,
          messageId: String(mid),
          title: customs.companyName ? `${customs.companyName}的海关数据` : '海关数据',
          action,
        });
      break;
    }
    default:
  }
}

/** Reloads a card's companies and updates its title. Without a valid id, all companies are reloaded. */
function emitCardUpdate(chatId: number, chatCardId: number, chatCardName: string): void {
  if (!(chatCardId > 0)) return emitCrossPlatformEvent('customer:refreshCompanies', {});
  emitCrossPlatformEvent('customer:refreshCompanies', { chatCardId });
  emitCrossPlatformEvent('chat:chatCardMetadataSync', { chatId, chatCardId, chatCardName });
}
