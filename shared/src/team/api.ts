import { apiCall, jsonRequest, readBody, readList, type ApiResult } from '@/core/http';
import type { Organization, OrganizationUser } from './types';

const path = (organization: number): string => `/organization/${encodeURIComponent(organization)}`;

export const getOrganization = async (id: number): Promise<ApiResult<Organization>> =>
  readBody(await apiCall<Partial<Organization>>(path(id)), (found) =>
    found.id === undefined ? undefined : (found as Organization),
  );

/** One page of the members. */
export const listOrganizationUsers = async (
  id: number,
  query: { page: number; page_size: number },
): Promise<ApiResult<{ items: OrganizationUser[]; total?: number }>> =>
  readList(
    await apiCall<{ items?: OrganizationUser[]; total?: number }>(`${path(id)}/users`, {}, query),
    ({ items, total }) => ({ items, total }),
  );

export const respondOrganizationInvitation = (id: number, action: 'accept' | 'reject') =>
  apiCall(`${path(id)}/user/invitation`, jsonRequest('POST', { action }));

export interface JoinedOrganization {
  id: number;
  organization_id: number;
  organization_name: string;
}
interface Refusal {
  error?: string | { description?: string };
  description?: string;
}
const REFUSED: readonly number[] = [400, 404, 409];

function refusalText({ error, description }: Refusal): string {
  const text = typeof error === 'string' ? error : error?.description;
  return text || description || '加入组织失败';
}

/** Joins the organisation that gave the code out. */
export async function joinOrganizationByInvite(
  code: string,
  token?: string | null,
): Promise<ApiResult<JoinedOrganization>> {
  const trimmed = code.trim();
  if (!trimmed) return { error: '请输入邀请码', status: 400 };
  const answer = await apiCall<JoinedOrganization & Refusal>(
    '/organization/join-by-invite',
    jsonRequest('POST', { code: trimmed }),
    undefined,
    'web',
    false,
    token,
  );
  if (REFUSED.includes(answer.status)) return { ...answer, error: refusalText(answer.data ?? {}) };
  return readBody(answer, (joined) => (typeof joined.id === 'number' ? joined : undefined));
}
