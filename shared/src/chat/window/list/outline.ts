import { onceFor } from '@/platform/once-for';
import type { ChatMessage } from '@/conversation/types';

const SUMMARY_MAX_CHARS = 200;

/** One question of the chat with its answers. */
export interface ChatOutlineTurn {
  key: string;
  question: string;
  /** Empty if there is no answer. */
  answer: string;
  messageIds: string[];
}

/** Returns the plain text of a markdown text in one line. */
export const chatOutlinePlainText = (text: string | undefined): string =>
  (text ?? '')
    .replace(/```[\s\S]*?```/g, ' ')
    .replace(/!\[[^\]]*\]\([^)]*\)/g, ' ')
    .replace(/\[([^\]]*)\]\([^)]*\)/g, '$1')
    .replace(/<[^>]+>/g, ' ')
    .replace(/^[#>\-*+\d.) \t]+/gm, '')
    .replace(/[*_~`|]/g, ' ')
    .replace(/\s+/g, ' ')
    .trim();

export const truncateChatOutlineText = (text: string, length = SUMMARY_MAX_CHARS): string =>
  text.length <= length ? text : `${text.slice(0, length).trimEnd()}…`;

/** Cached by message; message records are immutable. */
const summaryOf = onceFor(({ message }: ChatMessage) =>
  truncateChatOutlineText(chatOutlinePlainText(message)),
);

/** Builds the outline in chat order, oldest first. Skips messages of other types, such as errors. */
export function buildChatOutlineTurns(messages: readonly ChatMessage[]): ChatOutlineTurn[] {
  const turns: ChatOutlineTurn[] = [];
  for (const message of messages) {
    const { id, type, files } = message;
    if (id === undefined || id === null) continue;
    const turn = turns.at(-1);
    if (type === 'USER') {
      const question = summaryOf(message) || (files?.length ? '（图片 / 附件）' : '（无文字提问）');
      turns.push({ key: String(id), question, answer: '', messageIds: [String(id)] });
    } else if (type === 'SYSTEM' && turn) {
      turn.messageIds.push(String(id));
      turn.answer ||= summaryOf(message);
    }
  }
  return turns;
}

/** Returns the newest visible turn, or the last one if none is visible. */
export function resolveChatOutlineActiveIndex(
  turns: readonly ChatOutlineTurn[],
  visible: ReadonlySet<string>,
): number {
  const index = turns.findLastIndex(({ messageIds }) => messageIds.some((id) => visible.has(id)));
  return index < 0 ? turns.length - 1 : index;
}
