import { apiCall, sendChange, type ApiResult } from '@/core/http';
import { READ_TIMEOUT_MS } from '@/core/timeouts';
import { trimmedText } from '@/platform/read-value';
import { withKnowledgeBaseOwner, type KbQuery } from '../api/owner-scope';
import { toKbResult, recordOrUndefined, type KbApiResult } from '../api/result';
import { textIn, type Fields } from './journal/frames';
import type { EditAnswer } from './journal/journal';
import type { EditRole } from './roles';

/** The calls for editing conversations; none of them throws. Events arrive through `event-stream.ts`. */

type FieldsResponse = Promise<KbApiResult<Fields>>;
const ACCEPTED = [200, 201, 202, 204];
/** The service requires the field, but this client has no tenant. */
const NO_TENANT = { tenant: null };
const fields = (data: unknown): Fields => recordOrUndefined(data) ?? {};

/** Uses the service's `reason` or `message` as the error text. */
function read(response: ApiResult): KbApiResult<Fields> {
  const { reason, message } = fields(response.data);
  const serviceText = trimmedText(reason) || trimmedText(message);
  return toKbResult(
    response.error !== undefined && serviceText ? { ...response, error: serviceText } : response,
    ACCEPTED,
    fields,
  );
}

const apiGet = async (path: string, query?: KbQuery): FieldsResponse =>
  read(await apiCall(path, {}, withKnowledgeBaseOwner(query)));
/** "followed", because the conversation shows what has arrived, even if the response is lost. */
const apiPost = async (path: string, body: Fields, timeoutMs?: number): FieldsResponse =>
  read(
    await sendChange('POST', path, { ...NO_TENANT, ...body }, 'followed', {
      query: withKnowledgeBaseOwner(),
      timeoutMs,
    }),
  );

/** `active` contains the session id by role, `desynced` the sessions that must be resynced. */
export const readEditSession = (role: EditRole) => apiGet('/kb/edit/session', { role });
/** The id of the role's session, from the response of `readEditSession`; null if it has none. */
export const activeSessionOf = (role: EditRole, { active }: Fields): string | null =>
  textIn(recordOrUndefined(active)?.[role]);
/** Whether the service has lost its position in the role's session, from the same response. */
export const isDesynced = (role: EditRole, { active, desynced }: Fields): boolean => {
  const sessionId = activeSessionOf(role, { active });
  return sessionId !== null && Array.isArray(desynced) && desynced.map(textIn).includes(sessionId);
};
/** Starts a session, or returns the current one if it is still empty (`created` false, `idempotent` true). */
export const startEditSession = (role: EditRole) => apiPost('/kb/edit/session/start', { role });
export const resyncEditSession = (role: EditRole) => apiPost('/kb/edit/session/resync', { role });
/** Reads the titles and kinds of the assistant's tools. */
export const readToolDescriptions = () => apiGet('/kb/edit/presentations');

const OLDER_MESSAGES = 40;
/** Reads entries of the log before `beforeSeq`; `throughSeq` is the position of the last snapshot. */
export const readOlder = (role: EditRole, throughSeq: number, beforeSeq: number | null) =>
  apiGet('/kb/edit/history', { role, throughSeq, beforeSeq, maxMessages: OLDER_MESSAGES });

/** Requests with the same `requestId` are carried out once. */
export const sendPrompt = (role: EditRole, requestId: string, text: string) =>
  apiPost('/kb/edit/prompt', { role, requestId, text, mode: 'queue' });
/** Has a short time limit, because the next request waits for it. */
export const cancelTurn = (role: EditRole) => apiPost('/kb/edit/cancel', { role }, READ_TIMEOUT_MS);
export const sendAnswer = (role: EditRole, callId: string, answers: readonly EditAnswer[]) =>
  apiPost('/kb/edit/answer', { role, callId, answers });
