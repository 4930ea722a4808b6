import { startAnswer } from '../chat/answer/start';
import { updateTurns, runningTurn, stopTurn, answerPace } from '../chat/answer/turns';
import { messagesOf } from '../chat/message-store';
import { writeCheck } from '../chat/work/background-check';
import type { AnswerScript } from '../chat/work/script';
import { chats } from '../chat/seed';
import { beforeEachRequest, SECOND, type World } from '../core';
import { files } from '../files/seed';
import { inventTopic, topicAbout } from '../prospects/topic';
import { sendMessage } from '../shell/seed';
import { refund } from './charge';
import { createChat } from './chat';
import { prospectFinder } from './prospect';
import type { CheckedCompany, CheckTask, CompanyStatus } from './records';
import { checkTasks } from './seed';
import { isActive, queueOf } from './status';

/** Duration of the check of one company. */
const CHECK_DURATION = 25 * SECOND;
/** Companies with these words in their name cannot be found. */
const UNKNOWN = /查无|失败/;

/** The script of the answer that checks one company. */
const checkScript =
  (world: World, task: CheckTask, item: CheckedCompany): AnswerScript =>
  (reply, input) => {
    reply.step('确认公司主体', [`正在核对 ${item.company_name}`, '比对官网与工商登记']);
    if (UNKNOWN.test(item.company_name)) {
      reply.fail('e', `没有找到 ${item.company_name} 的公开信息，本次额度已退回。`);
      return {};
    }
    const existing = prospectFinder(world, task.user_id)(item);
    const { user_id } = task;
    const [goods] = input.trade.goods;
    const id = world.idOfName('company', `${user_id} ${item.company_name}`);
    const topic = existing
      ? topicAbout(existing, goods)
      : inventTopic(item.company_name, goods, id, user_id, input.time);
    if (!existing && item.domain) topic.company.domain = item.domain;
    const { companies, ...result } = writeCheck(reply, topic, {
      key: `reports/${task.user_id}/task-${task.id}-${item.seq}/check--${existing?.id ?? 'new'}.md`,
      time: input.time,
    });
    // A check does not add companies to the user's own.
    return existing ? { ...result, companies } : result;
  };

function startCheck(world: World, task: CheckTask, item: CheckedCompany, at: number): void {
  const worldAtStart = world.at(at);
  task.chat_id ??= createChat(worldAtStart, task).id;
  const chat = worldAtStart.byId(chats, task.chat_id);
  if (!chat) return endCheck(world, task, item, 'canceled');
  const turn = startAnswer(worldAtStart, chat, '', checkScript(worldAtStart, task, item));
  // Stretches the answer to the fixed duration, whatever its length.
  const total = turn.frames.at(-1)?.at || 1;
  const duration = CHECK_DURATION * world.get(answerPace).pace;
  for (const frame of turn.frames) frame.at = Math.round((frame.at * duration) / total);
  Object.assign(item, { status: 'running', started_at: worldAtStart.time(), message_id: turn.mid });
}

/** Sends a message to the inbox once all companies of a task are done. */
function notifyWhenDone(world: World, { user_id, items }: CheckTask): void {
  const done = items.filter(({ status }) => status === 'succeeded');
  const [first] = done;
  if (!first || items.some(isActive)) return;
  const report = done.length === 1 && world.get(files).find(({ key }) => key === first.report_key);
  const others = done.length > 1 ? `等 ${done.length} 家公司` : '';
  sendMessage(world, {
    user_id,
    category: 'background_check',
    event_key: 'background_check',
    title: '背调报告已完成',
    body: `${first.company_name} ${others}的报告可以查看了。`,
    deep_link: report ? `/knowledge-base/files/report/${report.id}` : '/bgcheck',
  });
}

/** Ends a company's check; unfinished checks are refunded. */
function endCheck(world: World, task: CheckTask, item: CheckedCompany, status: CompanyStatus): void {
  item.status = status;
  if (status !== 'succeeded') refund(world, task, item);
  const company = prospectFinder(world, task.user_id)(item);
  if (company) {
    company.background_check_in_progress = false;
    company.has_background_check ||= status === 'succeeded';
  }
  notifyWhenDone(world, task);
}

/** Stops a company's check, whether it is pending or running. */
export function cancelCheck(world: World, task: CheckTask, item: CheckedCompany): void {
  const turn = task.chat_id === null ? undefined : runningTurn(world, task.chat_id);
  if (item.status === 'running' && turn?.mid === item.message_id) stopTurn(world, turn);
  endCheck(world, task, item, 'canceled');
}

/** Reads the status of a company from the answer that checks it. */
function outcomeOf(world: World, { chat_id }: CheckTask, item: CheckedCompany): CompanyStatus {
  const chat = world.byId(chats, chat_id);
  const message = chat && messagesOf(world, chat.id).find(({ id }) => id === item.message_id);
  if (!message || message.type === 'CANCELLED') return 'canceled';
  if (message.isGenerating) return 'running';
  item.report_key = message.report_key ?? null;
  return item.report_key ? 'succeeded' : 'failed';
}

/** The time at which the last company was done. */
function lastEndTime(world: World, user_id: string): number {
  const items = world.ownedBy(checkTasks, user_id).flatMap((task) => task.items);
  const startTimes = items.map(({ started_at }) => Date.parse(started_at ?? '') || 0);
  return Math.min(world.clock.now(), Math.max(...startTimes) + CHECK_DURATION * world.get(answerPace).pace);
}

/**
 * Processes the queue one company at a time. The next check starts at the time when the previous one ended,
 * also when several have become due since the last request.
 */
function advance(world: World, user_id: string): void {
  for (;;) {
    updateTurns(world);
    const [next] = queueOf(world, user_id);
    if (!next) return;
    const { task, item } = next;
    if (item.status === 'running') {
      const status = outcomeOf(world, task, item);
      if (status === 'running') return;
      endCheck(world, task, item, status);
    } else {
      // The user is chatting with the assistant there; the check waits until that answer ends.
      if (task.chat_id !== null && runningTurn(world, task.chat_id)) return;
      startCheck(world, task, item, Math.max(Date.parse(item.queued_at), lastEndTime(world, user_id)));
    }
  }
}

export function advanceChecks(world: World): void {
  if (!world.has(checkTasks)) return;
  const activeTasks = world
    .get(checkTasks)
    .filter(({ items, to_confirm }) => !to_confirm && items.some(isActive));
  for (const user_id of new Set(activeTasks.map((task) => task.user_id))) advance(world, user_id);
}
beforeEachRequest(advanceChecks);
