import type { ChatInterrupt } from '@/conversation/types';
import type { FrameData, StoredMessage, TimedFrame } from '../records';

/** Cards, companies and customs records stand behind the text, however long it grows. */
const BEHIND_TEXT = 99_999;
const text = (value: unknown) => (typeof value === 'string' ? value : '');

type Action = Record<string, unknown> & { type: string };
const read = (action: string) => JSON.parse(action) as Action;

/** Adds an action, or changes the one that `same` recognises. */
function put(message: StoredMessage, same: (action: Action) => boolean, write: (old?: Action) => Action) {
  const actions = (message.actions ??= []);
  const at = actions.findIndex((action) => same(read(action)));
  const old = at < 0 ? undefined : read(actions[at] ?? '{}');
  actions[at < 0 ? actions.length : at] = JSON.stringify(write(old));
}

/** Writes a frame into the stored message, so that it is always the sum of what was sent. */
export function hear(
  message: StoredMessage,
  { data: frame, outcome }: Omit<TimedFrame, 'at'>,
  time: string,
): void {
  if (outcome?.batch) {
    const { batch: list } = outcome;
    put(
      message,
      ({ type }) => type === 'batch_companies',
      () => ({ index: BEHIND_TEXT, type: 'batch_companies', companies: list }),
    );
  }
  const v = frame.v as Record<string, unknown>;
  switch (frame.type) {
    case 'f':
      if (!message.message && !message.thinking_seconds) {
        message.thinking_seconds = workedUntil(message, time);
      }
      message.message += text(frame.v);
      message.thinking = false;
      delete message.tool_text;
      break;
    case 'i':
      message.status = (message.status ?? '') + text(frame.v);
      break;
    case 't':
      message.tool_text = (message.tool_text ?? '') + text(frame.v);
      break;
    case 'chat_card':
    case 'chat_card_update': {
      const changes = frame.type === 'chat_card' ? v : { ...v, updated_at: time };
      put(
        message,
        (action) => action.type === 'chat_card' && (action['card'] as { id: unknown }).id === v['id'],
        (old) => {
          const links = { chat_id: message.chat_id, chat_messages_id: message.id };
          const card = { ...(old?.['card'] as object | undefined), ...changes, ...links };
          return { index: BEHIND_TEXT, type: 'chat_card', card };
        },
      );
      break;
    }
    case 'company_basic': {
      const links = { chat_id: message.chat_id, chat_message_id: message.id };
      put(
        message,
        (action) =>
          action.type === 'company_basic' && (action['company_basic'] as { id: unknown }).id === v['id'],
        () => ({ index: BEHIND_TEXT, type: 'company_basic', company_basic: { ...v, ...links } }),
      );
      break;
    }
    case 'tendata':
      addCustoms(message, frame);
      break;
    case 'rc':
      if (!message.report_generating) {
        put(message, isReport, () => ({
          index: message.message.length,
          type: 'report',
          key: '',
          name: '',
        }));
      }
      message.report_generating = true;
      message.report_preview_markdown = (message.report_preview_markdown ?? '') + text(frame.v);
      break;
    case 'rc_done': {
      const [key, name] = [text(frame['report_key']), text(frame['report_name'])];
      put(message, isReport, (old) => ({
        index: message.message.length,
        type: 'report',
        ...old,
        key,
        name,
        status: '已完成',
        created_at: time,
        updated_at: time,
      }));
      Object.assign(message, { report_generating: false, report_key: key, report_name: name });
      break;
    }
    case 'interrupt':
      (message.interrupts ??= []).push(frame.v as ChatInterrupt);
      message.thinking = false;
      break;
    case 'credit':
      message.total_points = v['total_points'] as string;
      message.points_details = v['points_details'] as { title: string; points: number }[];
      break;
    case 'stopped':
      message.type = 'CANCELLED';
      break;
    case 'e':
    case 'violation':
      message.type = frame.type === 'e' ? 'ERROR' : 'VIOLATION';
      message.message = text(frame.v);
      break;
    default:
      if (frame['done']) finish(message, frame, time);
  }
}

const isReport = (action: Action) => action.type === 'report';
/** Seconds of work; the time that the user took to answer a question does not count. */
function workedUntil({ created_at, interrupts }: StoredMessage, time: string): number {
  const last = interrupts?.findLast((interrupt) => interrupt?.resumed_at);
  const since = Date.parse(last?.resumed_at ?? created_at);
  return Math.max(1, (last?.thinking_seconds ?? 0) + Math.round((Date.parse(time) - since) / 1000));
}

/** Each frame of customs records is a round; the sizes tell where it ends. */
function addCustoms(message: StoredMessage, { v, company_name }: FrameData): void {
  const records = v as { id: string }[];
  put(
    message,
    (action) => action.type === 'tendata',
    (old) => {
      const held = (old?.['record'] ?? []) as { id: string }[];
      const fresh = records.filter(({ id }) => !held.some((record) => record.id === id));
      return {
        index: BEHIND_TEXT,
        type: 'tendata',
        record: [...held, ...fresh],
        record_size: [...((old?.['record_size'] ?? []) as number[]), fresh.length],
        company_name: old?.['company_name'] ?? company_name,
      };
    },
  );
}

function finish(message: StoredMessage, { intent, kb_used }: FrameData, time: string): void {
  message.thinking = false;
  message.isGenerating = false;
  message.thinking_seconds ||= workedUntil(message, time);
  if (intent) message.intent = intent as string[];
  if (kb_used !== undefined) message.kb_used = kb_used as boolean;
  delete message.tool_text;
  // The report itself is stored under its key.
  delete message.report_preview_markdown;
  if (!message.report_key) {
    if (message.actions) message.actions = message.actions.filter((action) => !isReport(read(action)));
    delete message.report_generating;
  }
}
