import type { ChatMessageFile, ComposerQuote, FileReference } from '@/conversation/types';
import type { World } from '../../core';
import { addAttachment } from '../../files/seed';
import { messagesOf } from '../message-store';
import type { ChatRecord, StoredMessage, Turn } from '../records';
import type { AnswerScript } from '../work/script';
import { scriptInput } from './script-input';
import { Reply } from './reply';
import { beginTurn, runningTurn, stopTurn } from './turns';

/** Optional contents of a question. */
export interface QuestionOptions {
  files?: (ChatMessageFile | FileReference)[];
  quotes?: ComposerQuote[];
  /** The chat's new name. */
  title?: string;
}

/**
 * Makes the assistant answer in a chat, after a request or on its own. A text appears above the answer as the
 * owner's question; without a text the answer stands alone. Stops an answer still in progress there.
 */
export function startAnswer(
  world: World,
  chat: ChatRecord,
  text: string,
  script: AnswerScript,
  { files = [], quotes = [], title }: QuestionOptions = {},
): Turn {
  const previous = runningTurn(world, chat.id);
  if (previous) stopTurn(world, previous);

  const created_at = world.time();
  const message = (
    more: Pick<StoredMessage, 'type' | 'message'> & Partial<StoredMessage>,
  ): StoredMessage => ({
    id: world.nextId('chat-message'),
    chat_id: chat.id,
    created_at,
    ...more,
  });
  const hasQuestion = Boolean(text || files.length || quotes.length);
  const question = hasQuestion ? message({ type: 'USER', message: text, files, quotes }) : undefined;
  const answer = message({ type: 'SYSTEM', message: '', status: '', thinking: true, isGenerating: true });

  const reply = new Reply(answer.id, chat.id, created_at);
  if (question) reply.wait(40).send({ type: 'query_message', v: { ...question } });
  reply.wait(40).send({ type: 'response_message', v: { ...answer } });
  if (title) reply.send({ type: 'title', c_id: chat.id, v: title });
  for (const file of files) if (!('source' in file)) addAttachment(world, chat, file);
  messagesOf(world, chat.id).push(...(question ? [question] : []), answer);
  Object.assign(chat, { last_message_created_at: created_at, updated_at: created_at });
  if (question) chat.latest_message = text;
  const result = script(reply, scriptInput(world, chat, question));
  return beginTurn(world, chat.id, answer.id, reply.end(result));
}
