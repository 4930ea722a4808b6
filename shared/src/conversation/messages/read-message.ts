import type { ChatInterrupt, ChatMessage } from '../types';

type Json = Record<string, unknown>;
/** Parses a value; returns undefined if it is invalid. */
type Parser = (value: unknown) => unknown;
type Fields = Readonly<Record<string, Parser>>;

// Like `core/http/read-record`, but fields of the wrong type are removed instead of set to null: merging with the local
// message distinguishes the two. Only texts may be null.

const text: Parser = (value) =>
  typeof value === 'number' ? String(value) : typeof value === 'string' || value === null ? value : undefined;
const listOf =
  (read: Parser): Parser =>
  (value) =>
    Array.isArray(value) ? value.map(read).filter((item) => (item ?? null) !== null) : undefined;
const recordOf =
  (fields: Fields): Parser =>
  (value) => {
    if (typeof value !== 'object' || value === null || Array.isArray(value)) return undefined;
    const record: Json = { ...value };
    for (const [name, read] of Object.entries(fields)) {
      record[name] = read(record[name]);
      if (record[name] === undefined) delete record[name];
    }
    return record;
  };

const interrupt = recordOf({
  message: text,
  approval_scope: text,
  remember_label: text,
  options: listOf(recordOf({ label: text })),
  questions: listOf(
    recordOf({ question: text, options: listOf(recordOf({ label: text, description: text })) }),
  ),
  charge_details: listOf(recordOf({ label: text })),
  resume_value: recordOf({}),
});
const file = recordOf({ key: text, mime_type: text, origin_file_name: text });
const message = recordOf({
  type: text,
  message: text,
  status: text,
  created_at: text,
  tool_text: text,
  report_preview_markdown: text,
  report_key: text,
  report_name: text,
  total_points: text,
  feedback_type: text,
  refusal: text,
  actions: listOf(text),
  intent: listOf(text),
  quotes: listOf(recordOf({ display_name: text })),
  files: listOf(file),
  points_details: listOf(recordOf({ title: text })),
  // Tags in the text refer to positions in this list, so invalid entries become null.
  interrupts: (value) => (Array.isArray(value) ? value.map((entry) => interrupt(entry) ?? null) : undefined),
});

/**
 * Parses a message of the service. Numbers in text fields are converted; fields of another type are removed.
 */
export const readMessage = (value: unknown): ChatMessage | null =>
  (message(value) as ChatMessage | undefined) ?? null;
/** Parses stored messages. An answer that only asks a question may have no text. */
export const readMessages = (values: readonly unknown[]): ChatMessage[] =>
  values.flatMap((value) => {
    const parsed = readMessage(value);
    return parsed ? [parsed.message ? parsed : { ...parsed, message: '' }] : [];
  });
export const readInterrupt = (value: unknown): ChatInterrupt | null =>
  (interrupt(value) as ChatInterrupt | undefined) ?? null;
