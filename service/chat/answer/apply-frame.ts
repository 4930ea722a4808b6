import type { ChatInterrupt } from '@/conversation/types';
import type { FrameData, StoredMessage, TimedFrame } from '../records';

/** Index of actions that are shown below the text, whatever its length. */
const AFTER_TEXT = 99_999;
const asText = (value: unknown) => (typeof value === 'string' ? value : '');

type Action = Record<string, unknown> & { type: string };
const parseAction = (action: string) => JSON.parse(action) as Action;

/** Adds an action, or replaces the one for which `same` returns true. */
function upsertAction(
  message: StoredMessage,
  same: (action: Action) => boolean,
  write: (old?: Action) => Action,
) {
  const actions = (message.actions ??= []);
  const index = actions.findIndex((action) => same(parseAction(action)));
  const old = index < 0 ? undefined : parseAction(actions[index] ?? '{}');
  actions[index < 0 ? actions.length : index] = JSON.stringify(write(old));
}

/** Applies a frame to the stored message, so that the message always equals the sum of the frames sent. */
export function applyFrame(
  message: StoredMessage,
  { data: frame, outcome }: Omit<TimedFrame, 'at'>,
  time: string,
): void {
  if (outcome?.batch) {
    const { batch: list } = outcome;
    upsertAction(
      message,
      ({ type }) => type === 'batch_companies',
      () => ({ index: AFTER_TEXT, type: 'batch_companies', companies: list }),
    );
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
      upsertAction(
        message,
        (action) => action.type === 'chat_card' && (action['card'] as { id: unknown }).id === v['id'],
        (old) => {
          const links = { chat_id: message.chat_id, chat_messages_id: message.id };
          const card = { ...(old?.['card'] as object | undefined), ...changes, ...links };
          return { index: AFTER_TEXT, type: 'chat_card', card };
        },
      );
      break;
    }
    case 'company_basic': {
      const links = { chat_id: message.chat_id, chat_message_id: message.id };
      upsertAction(
        message,
        (action) =>
          action.type === 'company_basic' && (action['company_basic'] as { id: unknown }).id === v['id'],
        () => ({ index: AFTER_TEXT, type: 'company_basic', company_basic: { ...v, ...links } }),
      );
      break;
    }
    case 'tendata':
      addCustoms(message, frame);
      break;
    case 'rc':
      if (!message.report_generating) {
        upsertAction(message, isReport, () => ({
          index: message.message.length,
          type: 'report',
          key: '',
          name: '',
        }));
      }
      message.report_generating = true;
      message.report_preview_markdown = (message.report_preview_markdown ?? '') + asText(frame.v);
      break;
    case 'rc_done': {
      const [key, name] = [asText(frame['report_key']), asText(frame['report_name'])];
      upsertAction(message, isReport, (old) => ({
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
      message.message = asText(frame.v);
      break;
    default:
      if (frame['done']) finish(message, frame, time);
  }
}

const isReport = (action: Action) => action.type === 'report';
/** Seconds of work, without the time that the user took to answer a question. */
function secondsWorked({ created_at, interrupts }: StoredMessage, time: string): number {
  const last = interrupts?.findLast((interrupt) => interrupt?.resumed_at);
  const since = Date.parse(last?.resumed_at ?? created_at);
  return Math.max(1, (last?.thinking_seconds ?? 0) + Math.round((Date.parse(time) - since) / 1000));
}

/** Each frame with customs records is one round; `record_size` lists the sizes of the rounds. */
function addCustoms(message: StoredMessage, { v, company_name }: FrameData): void {
  const records = v as { id: string }[];
  upsertAction(
    message,
    (action) => action.type === 'tendata',
    (old) => {
      const existing = (old?.['record'] ?? []) as { id: string }[];
      const added = records.filter(({ id }) => !existing.some((record) => record.id === id));
      return {
        index: AFTER_TEXT,
        type: 'tendata',
        record: [...existing, ...added],
        record_size: [...((old?.['record_size'] ?? []) as number[]), added.length],
        company_name: old?.['company_name'] ?? company_name,
      };
    },
  );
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
    if (message.actions) message.actions = message.actions.filter((action) => !isReport(parseAction(action)));
    delete message.report_generating;
  }
}
