import { beforeEachRequest } from '../../core/jobs';
import type { World } from '../../core/world';
import { send } from './listeners';
import { editSessions, type Act, type EditSession, type LogEntry } from './records';
import { save } from './save';

function log(world: World, session: EditSession, type: string, data: LogEntry['data'], unsent = false): void {
  const event = { type, seq: session.log.length + 1, time: world.time(), data };
  session.log.push(event);
  if (!unsent) send(world, session.id, { type: 'event', event });
}

function close(world: World, session: EditSession, reason: string, answers?: unknown[]): void {
  const callId = session.question;
  if (!callId) return;
  session.question = null;
  send(world, session.id, { type: 'assistant-question-closed', callId, reason, answers });
  log(world, session, 'tool/result', {
    toolCallId: callId,
    ...(answers ? {} : { isError: true, error: { reason } }),
  });
}

function tellSaved(world: World, session: EditSession, result: Record<string, unknown>): void {
  const scope = { role: session.role, sessionId: session.id };
  const frame = { type: 'edit.commit', ...scope, ...result, at: world.clock.now() };
  session.saved = { turn: session.turn, frame };
  send(world, session.id, frame);
  if (result['status'] === 'committed') send(world, session.id, { type: 'edit.published', ...scope });
}

function endTurn(world: World, session: EditSession, reason: string): void {
  session.running = false;
  session.writing = '';
  session.read_at = world.time();
  log(world, session, 'turn/end', { turn: session.turn, reason: { kind: reason } });
}

function make(world: World, session: EditSession, act: Act): void {
  const { turn } = session;
  switch (act.do) {
    case 'begin':
      session.turn += 1;
      session.running = true;
      log(world, session, 'turn/start', { turn: session.turn });
      log(world, session, 'user/message', {
        source: { kind: 'user' },
        content: [{ type: 'text', text: act.wish.text }],
      });
      return;
    case 'log':
      if (act.type === 'assistant/message') session.writing = '';
      log(world, session, act.type, { ...act.data, turn, step: 1 }, act.unsent);
      return;
    case 'write':
      session.writing += act.text;
      session.pieces += 1;
      send(world, session.id, {
        type: 'assistant-delta',
        seq: session.pieces,
        text: act.text,
        turn,
        step: 1,
        at: world.clock.now(),
      });
      return;
    case 'ask': {
      const callId = `ask-${session.log.length + 1}`;
      const { questions } = act;
      session.question = callId;
      log(world, session, 'tool/call', {
        callId,
        name: 'ask_user_question',
        arguments: JSON.stringify({ questions }),
      });
      send(world, session.id, { type: 'assistant-question', callId, questions, turn, step: 1 });
      return;
    }
    case 'give up':
      close(world, session, act.reason);
      return;
    case 'save':
      tellSaved(world, session, save(world, session, act.wish, act.how));
      return;
    case 'end':
      endTurn(world, session, act.reason ?? 'done');
  }
}

/** When the next step is due. */
export const dueAt = ({ steps: [next], since }: EditSession): number =>
  next ? since + next.after : Infinity;

/** Makes every step that was due by then. */
export function carryOn(world: World, session: EditSession, until: number): void {
  for (let due = dueAt(session); due <= until; due = dueAt(session)) {
    const next = session.steps.shift();
    session.since = due;
    if (next) make(world, session, next.act);
    world.changes += 1;
  }
}
beforeEachRequest((world) => {
  for (const session of world.get(editSessions)) carryOn(world, session, world.clock.now());
});

/** The answer to the open question; the assistant goes on with it. */
export function answerQuestion(world: World, session: EditSession, answers: unknown[]): void {
  close(world, session, 'answered', answers);
  session.steps.shift();
  session.since = world.clock.now();
}

/** Stops the running turn; what comes after it still comes. */
export function stopTurn(world: World, session: EditSession): void {
  if (!session.running) return;
  close(world, session, 'cancelled');
  const next = session.steps.findIndex(({ act }) => act.do === 'begin');
  const left = session.steps.splice(0, next < 0 ? session.steps.length : next);
  for (const { act } of left) if (act.do === 'save') session.unsaved = act.wish;
  session.since = world.clock.now();
  tellSaved(world, session, { status: 'aborted' });
  endTurn(world, session, 'aborted');
}
