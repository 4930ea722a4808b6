import { normalizeRecordSizeList } from '@/design/values/record-sizes';
import { isRecord } from '@/platform/is-record';
import { parseJsonObject } from '@/platform/json-object';
import type {
  ActionCompanyBasic,
  ChatCard,
  ChatCardMessageAction,
  ChatMessage,
  ChatMessageAction,
  CompanyBasicMessageAction,
  ComposerQuote,
  MessageId,
  ReportMessageAction,
  TendataMessageAction,
} from '../types';

// The results of an answer (a report, a list of prospects, companies, customs records) are stored in its `actions`, each
// as JSON. This file parses them. Invalid ones are skipped, never thrown.

type Json = Record<string, unknown>;

/** Converts texts, numbers and booleans to text; anything else is undefined. */
const textIfAny = (value: unknown): string | undefined =>
  typeof value === 'string' || typeof value === 'number' || typeof value === 'boolean'
    ? String(value)
    : undefined;
const finiteOrUndefined = (value: unknown): number | undefined => {
  const number = value === null || typeof value === 'object' ? Number.NaN : Number(value);
  return Number.isFinite(number) ? number : undefined;
};

/** Removes undefined fields, so that missing fields stay missing. */
function withoutUndefined<Fields extends Json>(
  fields: Fields,
): { [Key in keyof Fields]?: Exclude<Fields[Key], undefined> } {
  return Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined)) as never;
}

function readCompanyBasic(raw: unknown): ActionCompanyBasic | null {
  const id = isRecord(raw) ? finiteOrUndefined(raw['id']) : undefined;
  if (!isRecord(raw) || id === undefined) return null;
  return {
    id,
    user_id: textIfAny(raw['user_id']) ?? '',
    display_name: textIfAny(raw['display_name']) ?? '',
    ...withoutUndefined({
      title: textIfAny(raw['title'])?.trim(),
      status: textIfAny(raw['status']),
      created_at: textIfAny(raw['created_at']),
      updated_at: textIfAny(raw['updated_at']),
      chat_id: finiteOrUndefined(raw['chat_id']),
      chat_message_id: finiteOrUndefined(raw['chat_message_id']),
    }),
  };
}

type ActionReaders = {
  [Type in ChatMessageAction['type']]: (
    json: Json,
    index: number,
  ) => Extract<ChatMessageAction, { type: Type }> | null;
};
const READERS: ActionReaders = {
  report: (json, index) => ({
    index,
    type: 'report',
    ...withoutUndefined({
      key: textIfAny(json['key']),
      name: textIfAny(json['name']),
      status: textIfAny(json['status']),
      created_at: textIfAny(json['created_at']),
      updated_at: textIfAny(json['updated_at']),
    }),
  }),
  chat_card: ({ card }, index) =>
    isRecord(card) ? { index, type: 'chat_card', card: card as unknown as ChatCard } : null,
  company_basic(json, index) {
    const companyBasic = readCompanyBasic(json['company_basic']);
    return companyBasic && { index, type: 'company_basic', companyBasic };
  },
  tendata(json, index) {
    if (!Array.isArray(json['record'])) return null;
    const sizes = normalizeRecordSizeList(json['record_size']);
    return {
      index,
      type: 'tendata',
      record: json['record'],
      ...withoutUndefined({
        record_size: sizes.length ? sizes : undefined,
        company_name: textIfAny(json['company_name'])?.trim() || undefined,
      }),
    };
  },
};

export function parseMessageAction(text: string): ChatMessageAction | null {
  const json = parseJsonObject(text);
  if (!json) return null;
  const index = json['index'] === null ? 0 : finiteOrUndefined(json['index']);
  if (index === undefined) return null;
  const type = String(json['type']);
  return Object.hasOwn(READERS, type) ? READERS[type as keyof ActionReaders](json, index) : null;
}

type WithActions = Pick<ChatMessage, 'actions'>;
const actionsOf = <Type extends ChatMessageAction['type']>(message: WithActions, type: Type) =>
  (message.actions ?? [])
    .map(parseMessageAction)
    .filter((action): action is Extract<ChatMessageAction, { type: Type }> => action?.type === type);

export const extractReportActionFromMessage = (message: WithActions): ReportMessageAction | undefined =>
  actionsOf(message, 'report')[0];

/** Returns the first list of prospects that can be opened; an answer shows only one. */
export const extractChatCardActionFromMessage = (message: WithActions): ChatCardMessageAction | null =>
  actionsOf(message, 'chat_card').find((action) => finiteOrUndefined(action.card.id) !== undefined) ?? null;

export function extractCompanyBasicActionsFromMessage(message: WithActions): CompanyBasicMessageAction[] {
  const seen = new Set<number>();
  return actionsOf(message, 'company_basic').filter(
    ({ companyBasic: { id } }) => !seen.has(id) && seen.add(id),
  );
}

export const extractTendataActionsFromMessage = (message: WithActions): TendataMessageAction[] =>
  actionsOf(message, 'tendata').toSorted((one, other) => one.index - other.index);

/** Returns the list of prospects of each answer, without duplicates. */
export function collectChatCardActions(messages: readonly ChatMessage[]) {
  const seen = new Set<string>();
  return messages.flatMap(
    (message): { messageId: MessageId; chatId: number | undefined; card: ChatCard }[] => {
      const card = extractChatCardActionFromMessage(message)?.card;
      if (!card || seen.has(String(card.id))) return [];
      seen.add(String(card.id));
      return [{ messageId: message.id, chatId: message.chat_id, card }];
    },
  );
}

/** Returns the companies in all messages, without duplicates. */
export function collectCompanyBasicActions(messages: readonly ChatMessage[]) {
  const seen = new Set<number>();
  return messages.flatMap((message) =>
    extractCompanyBasicActionsFromMessage(message).flatMap(({ companyBasic }, actionIdx) => {
      if (seen.has(companyBasic.id)) return [];
      seen.add(companyBasic.id);
      return [{ messageId: message.id, chatId: message.chat_id, actionIdx, companyBasic }];
    }),
  );
}

export interface ActionCompany {
  id: number;
  name: string;
}
/**
 * Returns the companies that the buttons below an answer can act on, without duplicates. "batch_companies" lists more of them; it
 * has no card, so `parseMessageAction` skips it.
 */
export function parseCompanyBasicActions(actions: ChatMessage['actions']): ActionCompany[] {
  const companies = new Map<number, ActionCompany>();
  const addCompany = (raw: unknown) => {
    if (!isRecord(raw)) return;
    const id = finiteOrUndefined(raw['id']);
    const name = typeof raw['display_name'] === 'string' ? raw['display_name'].trim() : '';
    if (id && id > 0 && name && !companies.has(id)) companies.set(id, { id, name });
  };
  for (const text of Array.isArray(actions) ? actions : []) {
    const json = parseJsonObject(text);
    if (json?.['type'] === 'company_basic') addCompany(json['company_basic']);
    else if (json?.['type'] === 'batch_companies' && Array.isArray(json['companies']))
      json['companies'].forEach(addCompany);
  }
  return [...companies.values()];
}

export const buildQuoteFromActionCompany = ({ id, name }: ActionCompany): ComposerQuote => ({
  type: 'company_basic',
  id,
  display_name: name,
});
