import type { ChatInterrupt } from '@/conversation/types';
import type { FrameData, StoredMessage, TimedFrame } from '../records';

/** Index of actions that are shown below the text, whatever its length. */
const AFTER_TEXT = 99_999;
const asText = (value: unknown) => (typeof value === 'string' ? value : '');

type Action = Record<string, unknown> & { type: string };
const parseAction = (action: string) => JSON.parse(action) as Action;
/** Does not parse the action, which can hold hundreds of companies. */
const isOfType = (type: string, action: string) => /"type":"(\w+)"/.exec(action)?.[1] === type;

/** Adds an action, or replaces the one of the same type for which `same` returns true. */
function upsertAction(
  message: StoredMessage,
  type: string,
  write: (old?: Action) => object,
  same = (_: Action) => true,
) {
  const actions = (message.actions ??= []);
  let old: Action | undefined;
  const index = actions.findIndex((action) => {
    if (!isOfType(type, action)) return false;
    old = parseAction(action);
    return same(old);
  });
  const action = { index: AFTER_TEXT, type, ...write(index < 0 ? undefined : old) };
  actions[index < 0 ? actions.length : index] = JSON.stringify(action);
}

/** Adds a list or a company, or changes the one with the same id. */
function upsertPart(message: StoredMessage, type: string, part: string, changes: Record<string, unknown>) {
  const { chat_id } = message;
  upsertAction(
    message,
    type,
    (old) => ({ [part]: { ...(old?.[part] as object | undefined), ...changes, chat_id } }),
    (action) => (action[part] as { id: unknown }).id === changes['id'],
  );
}

/** Applies a frame to the stored message, so that the message always equals the sum of the frames sent. */
export function applyFrame(
  message: StoredMessage,
  { data: frame, outcome }: Omit<TimedFrame, 'at'>,
  time: string,
): void {
  if (outcome?.batch) {
    const { batch: list } = outcome;
    upsertAction(message, 'batch_companies', () => ({ companies: list }));
  }
  const v = frame.v as Record<string, unknown>;
  switch (frame.type) {
    case 'f':
      if (!message.message && !message.thinking_seconds) {
        message.thinking_seconds = secondsWorked(message, time);
      }
      message.message += asText(frame.v);
      message.thinking = false;
      delete message.tool_text;
      break;
    case 'i':
      message.status = (message.status ?? '') + asText(frame.v);
      break;
    case 't':
      message.tool_text = (message.tool_text ?? '') + asText(frame.v);
      break;
    case 'chat_card':
    case 'chat_card_update': {
      const changes = frame.type === 'chat_card' ? v : { ...v, updated_at: time };
      upsertPart(message, 'chat_card', 'card', { ...changes, chat_messages_id: message.id });
      break;
    }
    case 'company_basic':
      upsertPart(message, 'company_basic', 'company_basic', { ...v, chat_message_id: message.id });
      break;
    case 'tendata':
      addCustoms(message, frame);
      break;
    case 'rc':
      if (!message.report_generating) {
        upsertAction(message, 'report', () => ({ index: message.message.length, key: '', name: '' }));
      }
      message.report_generating = true;
      message.report_preview_markdown = (message.report_preview_markdown ?? '') + asText(frame.v);
      break;
    case 'rc_done': {
      const [key, name] = [asText(frame['report_key']), asText(frame['report_name'])];
      upsertAction(message, 'report', (old) => ({
        index: message.message.length,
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
      message.message = asText(frame.v);
      break;
    default:
      if (frame['done']) finish(message, frame, time);
  }
}

/** Seconds of work, without the time that the user took to answer a question. */
function secondsWorked({ created_at, interrupts }: StoredMessage, time: string): number {
  const last = interrupts?.findLast((interrupt) => interrupt?.resumed_at);
  const since = Date.parse(last?.resumed_at ?? created_at);
  return Math.max(1, (last?.thinking_seconds ?? 0) + Math.round((Date.parse(time) - since) / 1000));
}

/** Each frame with customs records is one round; `record_size` lists the sizes of the rounds. */
function addCustoms(message: StoredMessage, { v, company_name }: FrameData): void {
  const records = v as { id: string }[];
  upsertAction(message, 'tendata', (old) => {
    const existing = (old?.['record'] ?? []) as { id: string }[];
    const added = records.filter(({ id }) => !existing.some((record) => record.id === id));
    return {
      record: [...existing, ...added],
      record_size: [...((old?.['record_size'] ?? []) as number[]), added.length],
      company_name: old?.['company_name'] ?? company_name,
    };
  });
}

function finish(message: StoredMessage, { intent, kb_used }: FrameData, time: string): void {
  message.thinking = false;
  message.isGenerating = false;
  message.thinking_seconds ||= secondsWorked(message, time);
  if (intent) message.intent = intent as string[];
  if (kb_used !== undefined) message.kb_used = kb_used as boolean;
  delete message.tool_text;
  // The report is stored separately under its key.
  delete message.report_preview_markdown;
  if (!message.report_key) {
    if (message.actions) message.actions = message.actions.filter((action) => !isOfType('report', action));
    delete message.report_generating;
  }
}
