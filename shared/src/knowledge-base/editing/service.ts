import { apiCall, jsonRequest, type ApiRequest, type ApiResult } from '@/core/http';
import { READ_LIMIT } from '@/core/time-limits';
import { trimmedText } from '@/platform/text-of';
import { withKnowledgeBaseOwner, type KbQuery } from '../api/owner-scope';
import { kbResult, recordOf, type KbApiResult } from '../api/result';
import type { Fields } from './journal/frames';
import type { EditAnswer } from './journal/journal';
import type { EditRole } from './roles';

/** Every call about a conversation that edits; none of them throws. What happens in one arrives by `event-stream.ts`. */

type Answer = Promise<KbApiResult<Fields>>;
const GOOD = [200, 201, 202, 204];
const fields = (data: unknown): Fields => recordOf(data) ?? {};

/** Why it refuses stands in `reason` or `message`. */
function read(answer: ApiResult): KbApiResult<Fields> {
  const { reason, message } = fields(answer.data);
  const told = trimmedText(reason) || trimmedText(message);
  return kbResult(answer.error !== undefined && told ? { ...answer, error: told } : answer, GOOD, fields);
}

const apiGet = async (path: string, query?: KbQuery): Answer =>
  read(await apiCall(path, {}, withKnowledgeBaseOwner(query)));
const apiPost = async (path: string, body: Fields, options: ApiRequest = {}): Answer =>
  read(
    await apiCall(
      path,
      { ...options, ...jsonRequest('POST', { tenant: null, ...body }) },
      withKnowledgeBaseOwner(),
    ),
  );

/** `active` has the conversation by its role, `desynced` those whose place has been lost. */
export const readEditSession = (role: EditRole) => apiGet('/kb/edit/session', { role });
/** Gives the same conversation again while nothing has been said in it: `created` false, `idempotent` true. */
export const startEditSession = (role: EditRole) => apiPost('/kb/edit/session/start', { role });
export const resyncEditSession = (role: EditRole) => apiPost('/kb/edit/session/resync', { role });
export const readPresentations = () => apiGet('/kb/edit/presentations');

const OLDER_MESSAGES = 40;
export const readOlder = (role: EditRole, throughSeq: number, beforeSeq: number | null) =>
  apiGet('/kb/edit/history', { role, throughSeq, beforeSeq, maxMessages: OLDER_MESSAGES });

/** The same `requestId` sent twice is one request. */
export const sendPrompt = (role: EditRole, requestId: string, text: string) =>
  apiPost('/kb/edit/prompt', { role, requestId, text, mode: 'queue' });
/** The next request waits for it. */
export const cancelTurn = (role: EditRole) => apiPost('/kb/edit/cancel', { role }, { timeLimit: READ_LIMIT });
export const sendAnswer = (role: EditRole, callId: string, answers: readonly EditAnswer[]) =>
  apiPost('/kb/edit/answer', { role, callId, answers });
