import { textOrEmpty } from '@/platform/read-value';
import { normalizeTendataRecord, type TendataRecord } from '../results/customs-record';
import type { ChatMessage, ChatMessageAction, MessageId } from '../types';
import { findLastMessageIndex, findMessageIndexByMid, replaceAt } from '../messages/find-message';
import { appendBufferedChunkText } from './append-chunk';
import { asRecord, type Frame } from './frame';
import { isWithdrawn } from './response-message';
import {
  appendAction,
  appendTendataRecords,
  buildChatCardFromSsePayload,
  buildCompanyBasicFromSsePayload,
  completeReportActions,
  dropPendingReportActions,
  hasReportAction,
  reportAction,
  updateChatCardActions,
} from './write-actions';

/** A frame with the answer that its result belongs to. */
type ResultFrame = Frame & { mid: MessageId };
const addCard = (message: ChatMessage, { v, cid, chatId, mid, at }: ResultFrame) =>
  appendAction(message, 'chat_card', 'card', buildChatCardFromSsePayload(v, cid ?? chatId, mid, at));

/** Returns an answer's actions after a frame; null if the frame is invalid. Frames are named after the action that they add. */
const WRITE_ACTIONS: Record<
  Exclude<ChatMessageAction['type'], 'report'> | 'chat_card_update',
  (message: ChatMessage, frame: ResultFrame) => string[] | null
> = {
  chat_card: (message, frame) => asRecord(frame.v) && addCard(message, frame),
  chat_card_update(message, frame) {
    const update = readCardUpdate(frame);
    if (!update) return null;
    const { actions, found } = updateChatCardActions(message.actions ?? [], update.id, update, frame.at);
    return found ? actions : addCard(message, frame);
  },
  company_basic(message, { v, cid, chatId, mid }) {
    const company = buildCompanyBasicFromSsePayload(v, cid ?? chatId, mid);
    return company && appendAction(message, 'company_basic', 'company_basic', company);
  },
  tendata(message, frame) {
    const customs = readCustomsRecords(frame);
    return customs && appendTendataRecords(message, customs.records, customs.companyName);
  },
};

/** Applies frames with results: reports, lists of prospects, companies, customs records. */
export function applyResultFrame(messages: ChatMessage[], frame: Frame): ChatMessage[] {
  const { mid, type = '' } = frame;
  if (type === 'rc' || type === 'rc_done') {
    // Frames of a report may omit the answer's id.
    return replaceAt(messages, findLastMessageIndex(messages, frame.target), (message) => {
      if (isWithdrawn(message)) return message;
      return type === 'rc' ? writeReport(message, frame) : finishReport(message, frame);
    });
  }
  if (mid === undefined || mid === null || !Object.hasOwn(WRITE_ACTIONS, type)) return messages;
  const write = WRITE_ACTIONS[type as keyof typeof WRITE_ACTIONS];
  return replaceAt(messages, findMessageIndexByMid(messages, mid), (message) => {
    const actions = write(message, { ...frame, mid });
    return !actions || actions === message.actions ? message : { ...message, actions };
  });
}

function writeReport(message: ChatMessage, { v, eventId }: Frame): ChatMessage {
  const actions = message.actions ?? [];
  const answerLength = (message.message ?? '').length;
  return {
    ...message,
    actions: hasReportAction(actions) ? actions : [...actions, reportAction(answerLength)],
    report_generating: true,
    report_preview_markdown: appendBufferedChunkText(
      message.report_preview_markdown ?? '',
      textOrEmpty(v),
      eventId,
    ),
  };
}

function finishReport(message: ChatMessage, frame: Frame): ChatMessage {
  const key = frame.report_key ?? '';
  const name = frame.report_name ?? '';
  const actions = message.actions ?? [];
  return {
    ...message,
    actions: key
      ? completeReportActions(actions, key, name, (message.message ?? '').length)
      : dropPendingReportActions(actions),
    report_generating: false,
    report_key: key,
    report_name: name,
  };
}

/** Parses a "chat_card_update" frame; returns null without a card id. */
export function readCardUpdate({ v }: Frame): { id: number; title?: string; status?: string } | null {
  const card = asRecord(v);
  const raw = card?.['id'];
  const id = typeof raw === 'number' || (typeof raw === 'string' && raw) ? Number(raw) : Number.NaN;
  if (!card || !Number.isFinite(id)) return null;
  const textField = (name: 'title' | 'status') =>
    card[name] === undefined || card[name] === null ? {} : { [name]: textOrEmpty(card[name]) };
  return { id, ...textField('title'), ...textField('status') };
}

export function readCustomsRecords(
  frame: Frame,
): { records: TendataRecord[]; companyName: string | undefined } | null {
  const wrapped = asRecord(frame.v);
  const raw = wrapped?.['type'] === 'tendata' ? wrapped['record'] : frame.v;
  if (!Array.isArray(raw)) return null;
  const companyName =
    (textOrEmpty(frame.company_name) || textOrEmpty(wrapped?.['company_name'])).trim() || undefined;
  const records = raw.map(normalizeTendataRecord).filter((record) => record !== null);
  return { records, companyName };
}
