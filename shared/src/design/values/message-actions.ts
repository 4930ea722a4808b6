import { normalizeRecordSizeList, normalizeStringOrNull } from './customs-record';

/** The results an answer carries beside its text, each written as one JSON text. */
export interface ReportAction {
  type: 'report';
  /** The position in the answer's text after which the result stands. */
  index: number;
  key?: string;
  name?: string;
  status?: string;
  created_at?: string;
  updated_at?: string;
}
/** Passed on as the service wrote it; readers must do without any field. */
export interface ActionChatCard {
  id?: unknown;
  title?: string;
  status?: string;
  created_at?: string;
  updated_at?: string;
}
export interface ChatCardAction {
  type: 'chat_card';
  index: number;
  card: ActionChatCard;
}
export interface ActionCompanyBasic {
  id: number;
  user_id: string;
  display_name: string;
  title?: string;
  status?: string;
  created_at?: string;
  updated_at?: string;
  chat_id?: number;
  chat_message_id?: number;
}
export interface CompanyBasicAction {
  type: 'company_basic';
  index: number;
  companyBasic: ActionCompanyBasic;
}
export interface TendataAction {
  type: 'tendata';
  index: number;
  record: unknown[];
  record_size?: number[];
  company_name?: string;
}
export type ChatMessageAction = ReportAction | ChatCardAction | CompanyBasicAction | TendataAction;

type Fields = Record<string, unknown>;
const isFields = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** The named fields as texts, those that are missing left out. */
function texts<Name extends string>(from: Fields, names: readonly Name[]): { [Key in Name]?: string } {
  const present = names.filter((name) => from[name] !== null && from[name] !== undefined);
  return Object.fromEntries(present.map((name) => [name, String(from[name])])) as { [Key in Name]?: string };
}
const numbers = <Name extends string>(from: Fields, names: readonly Name[]): { [Key in Name]?: number } =>
  Object.fromEntries(
    names
      .filter(
        (name) => from[name] !== null && from[name] !== undefined && Number.isFinite(Number(from[name])),
      )
      .map((name) => [name, Number(from[name])]),
  ) as { [Key in Name]?: number };

function readCompany(value: unknown): ActionCompanyBasic | null {
  if (!isFields(value) || !Number.isFinite(Number(value['id']))) return null;
  const {
    user_id = '',
    display_name = '',
    title,
    ...others
  } = texts(value, ['user_id', 'display_name', 'title', 'status', 'created_at', 'updated_at']);
  return {
    id: Number(value['id']),
    user_id,
    display_name,
    ...(title === undefined ? {} : { title: title.trim() }),
    ...others,
    ...numbers(value, ['chat_id', 'chat_message_id']),
  };
}

/** Reads one action text; whatever cannot be used gives null, so that it never hides the others. */
export function parseMessageAction(text: string): ChatMessageAction | null {
  let action: unknown;
  try {
    action = JSON.parse(text);
  } catch {
    return null;
  }
  if (!isFields(action) || typeof action['type'] !== 'string') return null;
  const index = Number(action['index']);
  if (!Number.isFinite(index)) return null;

  switch (action['type']) {
    case 'report':
      return {
        type: 'report',
        index,
        ...texts(action, ['key', 'name', 'status', 'created_at', 'updated_at']),
      };
    case 'chat_card':
      return action['card'] ? { type: 'chat_card', index, card: action['card'] } : null;
    case 'company_basic': {
      const companyBasic = readCompany(action['company_basic']);
      return companyBasic && { type: 'company_basic', index, companyBasic };
    }
    case 'tendata': {
      if (!Array.isArray(action['record'])) return null;
      const sizes = normalizeRecordSizeList(action['record_size']);
      const company = normalizeStringOrNull(action['company_name']);
      return {
        type: 'tendata',
        index,
        record: action['record'],
        ...(sizes.length ? { record_size: sizes } : {}),
        ...(company ? { company_name: company } : {}),
      };
    }
    default:
      return null;
  }
}
