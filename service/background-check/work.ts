import { startAnswer } from '../chat/answer/start';
import { updateTurns, runningTurn, stopTurn, answerPace } from '../chat/answer/turns';
import { messagesOf } from '../chat/message-store';
import { writeCheck } from '../chat/scripts/background-check';
import type { Script } from '../chat/scripts/script';
import { chats } from '../chat/seed';
import { SECOND } from '../core/clock';
import { beforeEachRequest } from '../core/jobs';
import type { World } from '../core/world';
import { subjectOf } from '../prospects/subject';
import { tradeOf } from '../trade/trade';
import { inbox } from '../shell/seed';
import { giveBack } from './charge';
import { openChat } from './chat';
import { prospectFinder } from './prospect';
import type { CheckedCompany, CheckTask, CompanyStatus } from './records';
import { checkTasks } from './seed';
import { isActive, queueOf } from './standing';

/** How long one company takes. */
const LENGTH = 25 * SECOND;
/** Names with these words are those of companies that nobody finds. */
const UNKNOWN = /查无|失败/;

/** The answer that checks one company. */
const checkScript =
  (world: World, task: CheckTask, item: CheckedCompany): Script =>
  (reply, asked) => {
    if (UNKNOWN.test(item.company_name)) {
      reply.step('确认公司主体', [`正在核对 ${item.company_name}`, '比对官网与工商登记']);
      reply.fail('e', `没有找到 ${item.company_name} 的公开信息，本次额度已退回。`);
      return {};
    }
    const known = prospectFinder(world, task.user_id)(item);
    const id = known?.id ?? task.id * 100 + item.seq;
    const subject = subjectOf({
      text: '',
      user_id: task.user_id,
      time: asked.time,
      trade: tradeOf(world, task.user_id),
      quoted: { id, display_name: item.company_name },
      find: () => known,
      newId: () => id,
    });
    if (!known && item.domain) subject.company.domain = item.domain;
    reply.step('确认公司主体', [`正在核对 ${item.company_name}`, '比对官网与工商登记']);
    return writeCheck(reply, subject, {
      key: `reports/${task.user_id}/task-${task.id}-${item.seq}/check--${known?.id ?? 'new'}.md`,
      time: asked.time,
    });
  };

function begin(world: World, task: CheckTask, item: CheckedCompany, at: number): void {
  const then = world.at(at);
  task.chat_id ??= openChat(then, task).id;
  const chat = then.get(chats).find(({ id }) => id === task.chat_id);
  if (!chat) return end(world, task, item, 'canceled');
  const turn = startAnswer(then, chat, '', checkScript(then, task, item));
  // However much there is to say, it takes as long as any other.
  const whole = turn.frames.at(-1)?.at || 1;
  const wanted = LENGTH * world.get(answerPace).pace;
  for (const frame of turn.frames) frame.at = Math.round((frame.at * wanted) / whole);
  Object.assign(item, { status: 'running', started_at: then.time(), message_id: turn.mid });
}

/** Once nothing of a task is left to do. */
function tell(world: World, { user_id, items }: CheckTask): void {
  const done = items.filter(({ status }) => status === 'succeeded');
  const name = done[0]?.company_name ?? '';
  if (!done.length || items.some(isActive)) return;
  world.get(inbox).unshift({
    id: world.nextId('inbox'),
    user_id,
    category: 'background_check',
    event_key: 'background_check',
    approval_state: null,
    is_read: false,
    notified: false,
    title: '背调报告已完成',
    body:
      done.length > 1 ? `${name} 等 ${done.length} 家公司的报告可以查看了。` : `${name} 的报告可以查看了。`,
    agent_id: null,
    agent_avatar_url: null,
    deep_link: '/bgcheck',
    created_at: world.time(),
    payload: {},
  });
}

/** Closes a company's check; what was not finished costs nothing. */
export function end(world: World, task: CheckTask, item: CheckedCompany, status: CompanyStatus): void {
  item.status = status;
  if (status !== 'succeeded') giveBack(world, task, item);
  const company = prospectFinder(world, task.user_id)(item);
  if (company) {
    company.background_check_in_progress = false;
    company.has_background_check ||= status === 'succeeded';
  }
  tell(world, task);
}

/** Stops a company's check, whether it has begun or not. */
export function stop(world: World, task: CheckTask, item: CheckedCompany): void {
  const turn = task.chat_id === null ? undefined : runningTurn(world, task.chat_id);
  if (item.status === 'running' && turn?.mid === item.message_id) stopTurn(world, turn);
  end(world, task, item, 'canceled');
}

/** What has become of a company, read off the answer that checks it. */
function outcomeOf(world: World, { chat_id }: CheckTask, item: CheckedCompany): CompanyStatus {
  const hasChat = world.get(chats).some(({ id }) => id === chat_id);
  const message =
    chat_id === null || !hasChat
      ? undefined
      : messagesOf(world, chat_id).find(({ id }) => id === item.message_id);
  if (!message || message.type === 'CANCELLED') return 'canceled';
  if (message.isGenerating) return 'running';
  item.report_key = message.report_key ?? null;
  return item.report_key ? 'succeeded' : 'failed';
}

/** When the last company was done. */
function freeSince(world: World, user_id: string): number {
  const mine = world.get(checkTasks).filter((task) => task.user_id === user_id);
  const begun = mine.flatMap(({ items }) => items).map(({ started_at }) => Date.parse(started_at ?? '') || 0);
  return Math.min(world.clock.now(), Math.max(...begun) + LENGTH * world.get(answerPace).pace);
}

/** One company after the other: ends what has ended, and begins the next one when that was. */
function advance(world: World, user_id: string): void {
  for (;;) {
    updateTurns(world);
    const [next] = queueOf(world, user_id);
    if (!next) return;
    const { task, item } = next;
    if (item.status === 'running') {
      const status = outcomeOf(world, task, item);
      if (status === 'running') return;
      end(world, task, item, status);
    } else {
      // Somebody is talking with the assistant there; the queue waits for the end of that.
      if (task.chat_id !== null && runningTurn(world, task.chat_id)) return;
      begin(world, task, item, Math.max(Date.parse(item.queued_at), freeSince(world, user_id)));
    }
  }
}

export function advanceChecks(world: World): void {
  if (!world.has(checkTasks)) return;
  const busy = world.get(checkTasks).filter(({ items, to_confirm }) => !to_confirm && items.some(isActive));
  for (const user_id of new Set(busy.map((task) => task.user_id))) advance(world, user_id);
}
beforeEachRequest(advanceChecks);
