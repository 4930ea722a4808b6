import { onceFor } from '@/platform/once-for';
import type { ChatMessage } from '@/conversation/types';

const SUMMARY_MAX_CHARS = 200;

/** One question of the chat with the answers to it. */
export interface ChatOutlineTurn {
  key: string;
  question: string;
  /** Empty while there is none. */
  answer: string;
  messageIds: string[];
}

/** The words of a markdown text, on one line. */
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

/** Messages are never changed in place, so the words of each are looked for once. */
const summaryOf = onceFor(({ message }: ChatMessage) =>
  truncateChatOutlineText(chatOutlinePlainText(message)),
);

/** Takes and gives chat order, oldest first. Ended answers of other kinds belong to no turn and end none. */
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

/** The newest turn on screen; the last one while nothing is known to be. */
export function resolveChatOutlineActiveIndex(
  turns: readonly ChatOutlineTurn[],
  visible: ReadonlySet<string>,
): number {
  const at = turns.findLastIndex(({ messageIds }) => messageIds.some((id) => visible.has(id)));
  return at < 0 ? turns.length - 1 : at;
}
