import { beforeEachRequest, type World } from '../../core';
import { send } from './listeners';
import { editSessions, type EditAction, type EditRequest, type EditSession, type LogEntry } from './records';
import { requestMeant, rewriteRequested, save } from './save';
import { answerSteps } from './turn-steps';

function log(world: World, session: EditSession, type: string, data: LogEntry['data']): void {
  const event = { type, seq: session.log.length + 1, time: world.time(), data };
  session.log.push(event);
  send(world, session.id, { type: 'event', event });
}

function closeQuestion(world: World, session: EditSession, reason: string, answers?: unknown[]): void {
  const callId = session.question;
  if (!callId) return;
  session.question = null;
  send(world, session.id, { type: 'assistant-question-closed', callId, reason, answers });
  log(world, session, 'tool/result', {
    toolCallId: callId,
    ...(answers ? {} : { isError: true, error: { reason } }),
  });
}

/** Reports whether the changes of a request were saved. An unsaved request can be repeated. */
function reportSave(
  world: World,
  session: EditSession,
  request: EditRequest,
  result: Record<string, unknown>,
): void {
  const scope = { role: session.role, sessionId: session.id };
  const frame = { type: 'edit.commit', ...scope, ...result, at: world.clock.now() };
  session.saved = { turn: session.turn, frame };
  session.unsaved = result['status'] === 'committed' ? null : request;
  send(world, session.id, frame);
  if (result['status'] === 'committed') send(world, session.id, { type: 'edit.published', ...scope });
}

function endTurn(world: World, session: EditSession, reason: string): void {
  session.running = false;
  session.writing = '';
  session.read_at = world.time();
  log(world, session, 'turn/end', { turn: session.turn, reason: { kind: reason } });
}

function runAction(world: World, session: EditSession, action: EditAction): void {
  const { turn } = session;
  switch (action.do) {
    case 'begin':
      session.turn += 1;
      session.running = true;
      log(world, session, 'turn/start', { turn: session.turn });
      log(world, session, 'user/message', {
        source: { kind: 'user' },
        content: [{ type: 'text', text: action.request.text }],
      });
      return;
    case 'log':
      if (action.type === 'assistant/message') session.writing = '';
      log(world, session, action.type, { ...action.data, turn, step: 1 });
      return;
    case 'write':
      session.writing += action.text;
      session.pieces += 1;
      send(world, session.id, {
        type: 'assistant-delta',
        seq: session.pieces,
        text: action.text,
        turn,
        step: 1,
        at: world.clock.now(),
      });
      return;
    case 'ask': {
      // Unique in all conversations, because the client keeps unsent answers under it.
      const callId = `ask-${crypto.randomUUID()}`;
      const { questions } = action;
      session.question = callId;
      log(world, session, 'tool/call', {
        callId,
        name: 'ask_user_question',
        arguments: JSON.stringify({ questions }),
      });
      send(world, session.id, { type: 'assistant-question', callId, questions, turn, step: 1 });
      return;
    }
    case 'expire':
      closeQuestion(world, session, 'timeout');
      return;
    case 'answer': {
      const { request, outcome } = action;
      const rewriting = rewriteRequested(world, session.user_id, requestMeant(session, request));
      session.steps.unshift(...answerSteps(request, rewriting, { do: 'save', request, outcome }));
      return;
    }
    case 'save': {
      const request = requestMeant(session, action.request);
      reportSave(world, session, request, save(world, session, request, action.outcome));
      return;
    }
    case 'end':
      endTurn(world, session, 'done');
  }
}

/** Time of the next step. */
export const dueAt = ({ steps: [next], since }: EditSession): number =>
  next ? since + next.after : Infinity;

/** Runs all steps that are due by this time. */
export function runDueSteps(world: World, session: EditSession, until: number): void {
  for (let due = dueAt(session); due <= until; due = dueAt(session)) {
    const next = session.steps.shift();
    session.since = due;
    if (next) runAction(world, session, next.action);
    world.changes += 1;
  }
}
beforeEachRequest((world) => {
  for (const session of world.get(editSessions)) runDueSteps(world, session, world.clock.now());
});

/** Stores the answer to the open question, so that the turn can continue. */
export function answerQuestion(world: World, session: EditSession, answers: unknown[]): void {
  closeQuestion(world, session, 'answered', answers);
  // The next step would end the time limit for the answer.
  session.steps.shift();
  session.since = world.clock.now();
}

/** Stops the running turn; queued turns still run. */
export function stopTurn(world: World, session: EditSession): void {
  if (!session.running) return;
  closeQuestion(world, session, 'cancelled');
  const next = session.steps.findIndex(({ action }) => action.do === 'begin');
  const remaining = session.steps.splice(0, next < 0 ? session.steps.length : next);
  session.since = world.clock.now();
  const unsaved = remaining
    .map(({ action }) => action)
    .find((action) => action.do === 'answer' || action.do === 'save');
  // Too late: the changes are saved.
  if (!unsaved) return endTurn(world, session, 'done');
  reportSave(world, session, requestMeant(session, unsaved.request), { status: 'aborted' });
  endTurn(world, session, 'aborted');
}
