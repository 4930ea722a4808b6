import { readData } from '@/agents/calls/read-data';
import { apiCall, sendChange, type ApiResult, type FailedResult } from '@/core/http';
import { readBeforeAction } from '@/core/http/read-before-action';
import type { OutreachPoolMember } from '../model/member';
import { readMember } from './read-member';

/** Actions on one company of a pool. */

const pathOf = (agentId: number, companyId: number) =>
  `/agents/${agentId}/outreach-pool/members/${companyId}`;
const isPaused = ({ pool_status }: OutreachPoolMember) => pool_status === 'paused';
const hasLeft = ({ in_pool }: OutreachPoolMember) => in_pool === false;
const isActive = (member: OutreachPoolMember) => !isPaused(member) && !hasLeft(member);

/** Sends an action. If the response is lost, the company's record tells whether it was done. */
const runMemberAction = (
  agentId: number,
  companyId: number,
  name: string,
  isDone: (member: OutreachPoolMember) => boolean,
  body: object | null = null,
): Promise<ApiResult<OutreachPoolMember>> =>
  sendChange(
    'POST',
    `${pathOf(agentId, companyId)}/${name}`,
    body,
    {
      isCostly: false,
      read: () => getOutreachPoolMemberDetail(agentId, companyId),
      find: (member) => (isDone(member) ? member : undefined),
    },
    { parse: (response) => readData<OutreachPoolMember>(response) },
  );

export const getOutreachPoolMemberDetail = async <Member extends OutreachPoolMember = OutreachPoolMember>(
  agentId: number,
  companyId: number,
): Promise<ApiResult<Member>> =>
  readData<Member>(
    await apiCall(pathOf(agentId, companyId)),
    '加载失败',
    (member) => readMember(member) as Member | null,
  );

/**
 * Reads a company before it leaves its pool. Fails if it has left already, for example because a colleague has taken it
 * over.
 */
async function readIfInPool(agentId: number, companyId: number): Promise<ApiResult<OutreachPoolMember>> {
  const response = await readBeforeAction(() => getOutreachPoolMemberDetail(agentId, companyId));
  return response.error === undefined && hasLeft(response.data)
    ? { error: '该公司已不在触达池中', status: 409 }
    : response;
}

/** After a customer's reply, the assistant proposes to hand him over to the user. */
export const hasReplied = ({ reviews }: Pick<OutreachPoolMember, 'reviews'>): boolean =>
  reviews?.some(({ kind }) => kind === 'outreach_complete') ?? false;
export const REPLIED_SINCE: FailedResult = { error: '客户刚刚回复，请看过后再决定', status: 409 };

/** The company as the user sees it. */
type DisplayedMember = Pick<OutreachPoolMember, 'company_basic_id' | 'reviews'>;

/** Like `readIfInPool`, but also fails if the customer has replied since `displayed` was loaded. */
export async function readIfNotReplied(
  agentId: number,
  displayed: DisplayedMember,
): Promise<ApiResult<OutreachPoolMember>> {
  const response = await readIfInPool(agentId, displayed.company_basic_id);
  return response.error === undefined && hasReplied(response.data) && !hasReplied(displayed)
    ? REPLIED_SINCE
    : response;
}

export const pauseOutreachPoolMember = (agentId: number, companyId: number) =>
  runMemberAction(agentId, companyId, 'pause', isPaused);
export const resumeOutreachPoolMember = (agentId: number, companyId: number) =>
  runMemberAction(agentId, companyId, 'resume', isActive);
export async function takeOutreachHumanTakeover(
  agentId: number,
  companyId: number,
  company_tag_ids: readonly number[] = [],
): Promise<ApiResult<OutreachPoolMember>> {
  const response = await readIfInPool(agentId, companyId);
  return response.error === undefined
    ? runMemberAction(agentId, companyId, 'human-takeover', hasLeft, { company_tag_ids })
    : response;
}
export async function returnOutreachToSea(
  agentId: number,
  displayed: DisplayedMember,
  reason: string,
  company_tag_ids: readonly number[] = [],
): Promise<ApiResult<OutreachPoolMember>> {
  const response = await readIfNotReplied(agentId, displayed);
  const body = { reason: reason.trim(), company_tag_ids };
  return response.error === undefined
    ? runMemberAction(agentId, displayed.company_basic_id, 'return-to-sea', hasLeft, body)
    : response;
}

interface OpenedChat {
  chat_id: number;
  name?: string;
  user_id?: string;
}
const readChat = (response: ApiResult) =>
  readData<OpenedChat>(response, '加载失败', (chat) => (typeof chat.chat_id === 'number' ? chat : undefined));
/** Opens the chat for changing a company's plan; there is one for each. */
export const openOutreachRevisionChat = (
  agentId: number,
  companyId: number,
  name = '',
): Promise<ApiResult<OpenedChat>> =>
  sendChange(
    'POST',
    `${pathOf(agentId, companyId)}/revision-chat`,
    { display_name: name.trim() },
    'repeatable',
    { parse: readChat },
  );
/** Opens the chat for configuring the assistant. */
export const openOutreachConfigChat = (agentId: number): Promise<ApiResult<OpenedChat>> =>
  sendChange('POST', `/agents/${agentId}/outreach-config-chat`, {}, 'repeatable', { parse: readChat });
