import { ACCOUNTS, type AccountName } from '../account/seed';
import { HttpError, routes, type World } from '../core';
import { answerPace } from './answer/turns';
import { writeHistory } from './history/build';
import { smallTalk } from './history/exchanges';
import { messagesOf } from './message-store';
import { newChat, type ChatRecord } from './records';
import { chats } from './seed';

const MAX_MESSAGES = 20_000;

/** Creates a conversation of any length, for benchmarks. */
function addLongChat(world: World, user_id: string, count: number): ChatRecord {
  const chat = newChat(world.nextId('chat'), user_id, `${count} 条消息的对话`, world.time());
  // All of these chats end with the same messages, so that the times to open them can be compared.
  const exchanges = smallTalk(MAX_MESSAGES / 2).slice(-Math.ceil(count / 2));
  const { messages } = writeHistory(chat, exchanges, () => world.nextId('chat-message'));
  world.get(chats).push(chat);
  messagesOf(world, chat.id).push(...messages.slice(0, count));
  chat.latest_message = messages.at(-1)?.message.split('\n')[0] ?? '';
  return chat;
}

/** Controls for tests and benchmarks. */
export default routes(({ root: { open: on } }) => {
  /** { "pace": 0.1 } makes new answers ten times as fast. */
  on.post('/standin/answers', (call) => {
    const pace = Math.max(0, call.number('pace', 1));
    call.world.set(answerPace, { pace });
    return { pace };
  });
  /** { "messages": 3000, "account": "complete", "ending": "[报告](a/b/c.md)" }: the ending follows the newest message. */
  on.post('/standin/long-chat', (call) => {
    const account = ACCOUNTS[(call.text('account') || 'complete') as AccountName];
    const count = call.number('messages', 3000);
    if (!account || count < 2 || count > MAX_MESSAGES) throw new HttpError(400, '账号或消息数不正确');
    const { id, name } = addLongChat(call.world, account.user_id, count);
    const newest = messagesOf(call.world, id).at(-1);
    if (newest) newest.message += call.text('ending');
    return { id, name, newest: newest?.id };
  });
});
