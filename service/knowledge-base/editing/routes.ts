import { findOr404, HttpError, MINUTE, routes, type Call } from '../../core';
import { requireBase } from '../knowledge-base';
import { documentPath, filesOf, ownerOf } from '../files';
import { kbRevisions } from '../seed';
import { diffRevision } from './diff-revision';
import { endStreams, wakeStreams } from './listeners';
import { EDIT_ROLES, editSessions, newSession, type EditSession } from './records';
import { answerQuestion, stopTurn } from './turns';
import { TOOLS, stepsFor } from './turn-steps';
import { follow, latestRecords } from './stream';

/** A session without user activity expires after this time. */
const SESSION_TIMEOUT = 30 * MINUTE;

function roleOf(call: Call) {
  const name = call.text('role') || call.query.get('role');
  const role = EDIT_ROLES.find((one) => one === name);
  if (!role) throw new HttpError(400, '不能修改这类内容', 'invalid_argument');
  return role;
}

function currentSession(call: Call): EditSession | undefined {
  const owner = ownerOf(call);
  const role = roleOf(call);
  return call.world.ownedBy(editSessions, owner).findLast((one) => one.role === role);
}

function activeSession(call: Call): EditSession {
  const session = currentSession(call);
  if (!session || call.clock.now() - session.heard_at >= SESSION_TIMEOUT)
    throw new HttpError(409, '对话还没准备好', 'edit_session_unbound');
  return session;
}

const isPage = (path: unknown): path is string => typeof path === 'string' && path.startsWith('/wiki/');

/** The page named in the request, else the document of the role, else the page that was read last. */
function targetPage(call: Call, session: EditSession, text: string): string {
  const [, quoted] = /^页面：(.+)$/m.exec(text) ?? [];
  if (quoted) return quoted;
  if (session.role !== 'wiki') return documentPath(session.role);
  const readPaths = call.service.requests
    .filter(({ path, status }) => path === '/kb/read' && status === 200)
    .map(({ query }) => new URLSearchParams(query).get('path'));
  const [first] = filesOf(call.world, session.user_id).filter(({ path }) => isPage(path));
  return readPaths.findLast(isPage) ?? first?.path ?? '';
}

export default routes((on) => {
  on.get('/kb/edit/session', (call) => {
    requireBase(call.world, ownerOf(call));
    const session = currentSession(call);
    return {
      data: {
        active: session ? { [session.role]: session.id } : {},
        desynced: session?.desynced ? [session.id] : [],
      },
    };
  });
  on.post('/kb/edit/session/start', (call) => {
    const { world } = call;
    const owner = ownerOf(call);
    requireBase(world, owner);
    const previous = currentSession(call);
    if (previous && !previous.steps.length && !previous.log.length && !previous.desynced) {
      previous.heard_at = call.clock.now();
      return { data: { sessionId: previous.id, created: false, idempotent: true } };
    }
    const sessions = world.get(editSessions);
    if (previous) {
      stopTurn(world, previous);
      endStreams(world, previous.id);
      sessions.splice(sessions.indexOf(previous), 1);
    }
    const session = newSession(`kb-edit-${world.nextId('kb-edit')}`, owner, roleOf(call), call.clock.now());
    // A request that arrives late must not be carried out in the next session too.
    session.requests = previous?.requests ?? [];
    sessions.push(session);
    return { data: { sessionId: session.id, created: true, idempotent: false } };
  });
  on.post('/kb/edit/session/resync', (call) => {
    const session = currentSession(call);
    if (!session) throw new HttpError(404, '这个对话已经结束', 'session/not-found');
    Object.assign(session, { desynced: false, heard_at: call.clock.now() });
    return { data: {} };
  });
  on.get('/kb/edit/presentations', () => ({ data: { presentations: TOOLS } }));
  on.get('/kb/edit/history', (call) => {
    const log = currentSession(call)?.log ?? [];
    const [through, before] = [call.number('throughSeq', Infinity), call.number('beforeSeq', Infinity)];
    const older = log.filter(({ seq }) => seq <= through && seq < before);
    return { data: latestRecords(older, call.number('maxMessages', 40)) };
  });
  on.get('/kb/edit/events', (call) => {
    const session = currentSession(call);
    if (!session) throw new HttpError(409, '对话还没准备好', 'edit_session_unbound');
    return follow(call, session);
  });

  on.post('/kb/edit/prompt', (call) => {
    const session = activeSession(call);
    const { text, requestId } = call.body;
    if (typeof text !== 'string' || !text || typeof requestId !== 'string')
      throw new HttpError(400, '请求参数不对', 'invalid_argument');
    if (session.requests.includes(requestId)) return { data: {} };
    if (session.running) throw new HttpError(409, '上一轮还在跑', 'turn_running');
    const now = call.clock.now();
    if (!session.steps.length) session.since = now;
    session.heard_at = now;
    session.requests.push(requestId);
    session.steps.push(...stepsFor({ requestId, text, page: targetPage(call, session, text) }));
    // Open streams wait for the previously next step.
    wakeStreams(call.world, session.id);
    return { data: {} };
  });
  on.post('/kb/edit/cancel', (call) => {
    stopTurn(call.world, activeSession(call));
    return { data: {} };
  });
  on.post('/kb/edit/answer', (call) => {
    const session = activeSession(call);
    const { answers } = call.body;
    if (!session.question || session.question !== call.text('callId'))
      throw new HttpError(409, '这个问题已经关闭', 'conflict');
    session.heard_at = call.clock.now();
    answerQuestion(call.world, session, Array.isArray(answers) ? answers : []);
    return { data: {} };
  });

  on.get('/kb/versions/:id/diff', (call) => {
    const owner = ownerOf(call);
    const own = call.world.ownedBy(kbRevisions, owner);
    return { data: diffRevision(call.world, findOr404(own, call.params['id'], '这个版本不存在')) };
  });
});
