import { normalizeTendataRecordSize, TENDATA_ACTION_INDEX } from '@/design/values/customs-record';
import { parseJsonObject } from '@/platform/json-object';
import { numberOrZero, textOrEmpty } from '@/platform/read-value';
import { parseMessageAction } from '../results/actions';
import { normalizeTendataRecord, type TendataRecord } from '../results/customs-record';
import type { ActionCompanyBasic, ChatCard, ChatMessage, ChatMessageAction, MessageId } from '../types';
import { asRecord } from './frame';

// Functions that add and change the results of an answer, which are stored as JSON texts ("actions"). They do not
// modify their arguments; invalid actions are kept.

type Actions = string[];
type Json = Record<string, unknown>;

export const CHAT_CARD_COMPLETED_STATUS = '已完成';
/** Not only customs records are shown there, but all results except reports. */
const AFTER_ANY_TEXT = TENDATA_ACTION_INDEX;

const readAction = (text: string, type: string): Json | null => {
  const action = parseJsonObject(text);
  return action?.['type'] === type ? action : null;
};
const hasId = (part: unknown, id: number): boolean => {
  const own = asRecord(part)?.['id'];
  return own !== undefined && own !== null && Number(own) === id;
};

/** Adds a result in this field of a new action, unless the answer has one with the same id. */
export function appendAction(
  { actions = [] }: Pick<ChatMessage, 'actions'>,
  type: ChatMessageAction['type'],
  field: string,
  result: { id: number },
): Actions {
  if (actions.some((text) => hasId(readAction(text, type)?.[field], result.id))) return actions;
  return [...actions, JSON.stringify({ index: AFTER_ANY_TEXT, type, [field]: result })];
}

export const hasReportAction = (actions: Actions | undefined): boolean =>
  (actions ?? []).some((text) => parseMessageAction(text)?.type === 'report');

export const reportAction = (index: number, key = '', name = ''): string =>
  JSON.stringify({ index, type: 'report', key, name });

/** Removes reports without a key, which were started but not completed. */
export const dropPendingReportActions = (actions: Actions): Actions =>
  actions.filter((text) => {
    const report = readAction(text, 'report');
    return !report || Boolean(report['key']);
  });

/** Sets key and name of the answer's reports, or adds a report after the current text. */
export function completeReportActions(
  actions: Actions,
  key: string,
  name: string,
  textLength: number,
): Actions {
  if (!hasReportAction(actions)) return [...actions, reportAction(textLength, key, name)];
  return actions.map((text) => {
    const report = readAction(text, 'report');
    return report ? JSON.stringify({ ...report, key, name }) : text;
  });
}

export function buildChatCardFromSsePayload(
  payload: unknown,
  chatId: unknown,
  messageId: MessageId,
  now: string,
): ChatCard {
  const card = asRecord(payload) ?? {};
  return {
    id: numberOrZero(card['id']),
    chat_id: numberOrZero(chatId),
    chat_messages_id: numberOrZero(messageId),
    user_id: textOrEmpty(card['user_id']),
    title: textOrEmpty(card['title']),
    type: textOrEmpty(card['type']),
    discover_params: asRecord(card['discover_params']) ?? {},
    status: textOrEmpty(card['status']),
    created_at: textOrEmpty(card['created_at']) || now,
    updated_at: textOrEmpty(card['updated_at']) || now,
  };
}

/** Returns the action's list of prospects if it has this id. */
function readChatCard(text: string, id: number): Json | null {
  const card = asRecord(readAction(text, 'chat_card')?.['card']);
  return card && hasId(card, id) ? card : null;
}

export function getChatCardMetaFromActions(
  actions: Actions | undefined,
  id: number,
): { status?: string; title?: string } | null {
  for (const text of actions ?? []) {
    const card = readChatCard(text, id);
    if (!card) continue;
    return {
      ...(card['status'] === undefined ? {} : { status: textOrEmpty(card['status']) }),
      ...(card['title'] === undefined ? {} : { title: textOrEmpty(card['title']).trim() }),
    };
  }
  return null;
}

export function updateChatCardActions(
  actions: Actions,
  id: number,
  change: { title?: string; status?: string },
  now: string,
): { actions: Actions; found: boolean } {
  let found = false;
  const changed = actions.map((text) => {
    const card = readChatCard(text, id);
    if (!card) return text;
    found = true;
    const changedCard = {
      ...card,
      title: change.title ?? card['title'],
      status: change.status ?? card['status'],
      updated_at: change.status === CHAT_CARD_COMPLETED_STATUS ? now : card['updated_at'],
    };
    return JSON.stringify({ ...parseJsonObject(text), card: changedCard });
  });
  return { actions: found ? changed : actions, found };
}

/** Returns null for a company without a positive id. */
export function buildCompanyBasicFromSsePayload(
  payload: unknown,
  chatId: unknown,
  messageId: MessageId,
): ActionCompanyBasic | null {
  const company = asRecord(payload);
  const id = numberOrZero(company?.['id']);
  if (!company || id <= 0) return null;
  const optional = Object.fromEntries(
    ['title', 'status', 'created_at', 'updated_at']
      .map((name) => [name, textOrEmpty(company[name])] as const)
      .filter(([, text]) => text),
  );
  return {
    id,
    user_id: textOrEmpty(company['user_id']),
    display_name: textOrEmpty(company['display_name']),
    ...optional,
    ...(numberOrZero(chatId) ? { chat_id: numberOrZero(chatId) } : {}),
    ...(numberOrZero(messageId) ? { chat_message_id: numberOrZero(messageId) } : {}),
  };
}

const recordSizeFromParsedAction = ({ record, record_size }: Json): number[] =>
  normalizeTendataRecordSize(Array.isArray(record) ? record : [], record_size);

const companyNameFromParsedAction = (action: Json): string => textOrEmpty(action['company_name']).trim();

const customsAction = (record: unknown[], record_size: number[], company_name: string | undefined): string =>
  JSON.stringify({
    index: AFTER_ANY_TEXT,
    type: 'tendata',
    record,
    record_size,
    ...(company_name ? { company_name } : {}),
  });

/**
 * Adds a round of customs records, even if it contains no new ones. Existing records stay unchanged, even
 * invalid ones, because the sizes of earlier rounds count them.
 */
export function appendTendataRecords(
  { actions = [] }: Pick<ChatMessage, 'actions'>,
  records: TendataRecord[],
  companyName?: string,
): Actions {
  const name = companyName?.trim();
  const index = actions.findIndex((text) => readAction(text, 'tendata'));
  if (index < 0) return [...actions, customsAction(records, [records.length], name)];
  const action = readAction(actions[index] ?? '', 'tendata') ?? {};
  const existing = action['record'];
  if (!Array.isArray(existing)) return actions;
  const existingIds = new Set(existing.map((record) => normalizeTendataRecord(record)?.id));
  const fresh = records.filter((record) => !existingIds.has(record.id));
  const sizes = [...recordSizeFromParsedAction(action), fresh.length];
  return actions.with(
    index,
    customsAction([...existing, ...fresh], sizes, companyNameFromParsedAction(action) || name),
  );
}
