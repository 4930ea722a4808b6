import { apiCall, jsonRequest } from '@/core/http';
import type { Organization, OrganizationUser } from './types';

const path = (organization: number): string => `/organization/${encodeURIComponent(organization)}`;

export const getOrganization = (id: number) => apiCall<Organization>(path(id));
export const listOrganizationUsers = (id: number, query: { page: number; page_size: number }) =>
  apiCall<{ items?: OrganizationUser[]; total?: number }>(`${path(id)}/users`, {}, query);

export const respondOrganizationInvitation = (id: number, action: 'accept' | 'reject') =>
  apiCall(`${path(id)}/user/invitation`, jsonRequest('POST', { action }));

export interface JoinedOrganization {
  id: number;
  organization_id: number;
  organization_name: string;
}
export type JoinResult = { success: true; data: JoinedOrganization } | { success: false; error: string };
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
export async function joinOrganizationByInvite(code: string, token?: string | null): Promise<JoinResult> {
  const trimmed = code.trim();
  if (!trimmed) return { success: false, error: '请输入邀请码' };
  const { data, error, status } = await apiCall<JoinedOrganization & Refusal>(
    '/organization/join-by-invite',
    jsonRequest('POST', { code: trimmed }),
    undefined,
    'web',
    false,
    token,
  );
  if (REFUSED.includes(status)) return { success: false, error: refusalText(data ?? {}) };
  if (error) return { success: false, error };
  return typeof data?.id === 'number'
    ? { success: true, data }
    : { success: false, error: 'Invalid response' };
}
