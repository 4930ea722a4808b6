import { readData } from '@/agents/calls/read-data';
import { apiCall, jsonRequest, type ApiResult } from '@/core/http';
import { outcomeOf } from '@/core/http/lost-answer';
import type { OutreachPoolMember } from '../model/member';
import { readMember } from './read-member';

/** What is done with one company of a pool. */

const pathOf = (agentId: number, companyId: number) =>
  `/agents/${agentId}/outreach-pool/members/${companyId}`;
const isPaused = ({ pool_status }: OutreachPoolMember) => pool_status === 'paused';
const hasLeft = ({ in_pool }: OutreachPoolMember) => in_pool === false;
const goesOn = (member: OutreachPoolMember) => !isPaused(member) && !hasLeft(member);

/** Done and told as failed, mails would go out or wait against what the user believes. */
const deed = async (
  agentId: number,
  companyId: number,
  name: string,
  isDone: (member: OutreachPoolMember) => boolean,
  body?: object,
): Promise<ApiResult<OutreachPoolMember>> =>
  outcomeOf(
    readData<OutreachPoolMember>(
      await apiCall(
        `${pathOf(agentId, companyId)}/${name}`,
        body ? jsonRequest('POST', body) : { method: 'POST' },
      ),
    ),
    () => getOutreachPoolMemberDetail(agentId, companyId),
    (member) => (isDone(member) ? member : undefined),
  );

export const getOutreachPoolMemberDetail = async <Member extends OutreachPoolMember = OutreachPoolMember>(
  agentId: number,
  companyId: number,
): Promise<ApiResult<Member>> =>
  readData<Member>(
    await apiCall(pathOf(agentId, companyId)),
    undefined,
    (member) => (readMember(member) as Member | null) ?? undefined,
  );

/**
 * Ends a company's stay. While that was being filled in, a colleague may have taken the customer over, who would be given back to
 * everybody then.
 */
async function leavePool(
  agentId: number,
  companyId: number,
  name: string,
  body: object,
): Promise<ApiResult<OutreachPoolMember>> {
  const now = await getOutreachPoolMemberDetail(agentId, companyId);
  if (now.error === undefined && hasLeft(now.data)) return { error: '该公司已不在触达池中', status: 409 };
  return deed(agentId, companyId, name, hasLeft, body);
}

export const pauseOutreachPoolMember = (agentId: number, companyId: number) =>
  deed(agentId, companyId, 'pause', isPaused);
export const resumeOutreachPoolMember = (agentId: number, companyId: number) =>
  deed(agentId, companyId, 'resume', goesOn);
export const takeOutreachHumanTakeover = (
  agentId: number,
  companyId: number,
  company_tag_ids: readonly number[] = [],
) => leavePool(agentId, companyId, 'human-takeover', { company_tag_ids });
export const returnOutreachToSea = (
  agentId: number,
  companyId: number,
  reason: string,
  company_tag_ids: readonly number[] = [],
) => leavePool(agentId, companyId, 'return-to-sea', { reason: reason.trim(), company_tag_ids });

interface OpenedChat {
  chat_id: number;
  name?: string;
  user_id?: string;
}
const readChat = (answer: ApiResult) =>
  readData<OpenedChat>(answer, undefined, (chat) => (typeof chat.chat_id === 'number' ? chat : undefined));
/** The chat in which a company's plan is changed. */
export const openOutreachRevisionChat = async (
  agentId: number,
  companyId: number,
  name = '',
): Promise<ApiResult<OpenedChat>> =>
  readChat(
    await apiCall(
      `${pathOf(agentId, companyId)}/revision-chat`,
      jsonRequest('POST', { display_name: name.trim() }),
    ),
  );
/** The chat in which the assistant itself is set up. */
export const openOutreachConfigChat = async (agentId: number): Promise<ApiResult<OpenedChat>> =>
  readChat(await apiCall(`/agents/${agentId}/outreach-config-chat`, jsonRequest('POST', {})));

export const setOutreachPoolProspectStatus = (
  agentId: number,
  company_basic_ids: readonly number[],
  status: string,
): Promise<ApiResult> =>
  apiCall(`/agents/${agentId}/outreach-pool/status`, jsonRequest('POST', { company_basic_ids, status }));
