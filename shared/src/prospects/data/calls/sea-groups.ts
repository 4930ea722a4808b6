import { jsonRequest, type ApiResult } from '@/core/http';
import { resolveOutcome } from '@/core/http/lost-response';
import { flag, listOf, number, record, text } from '@/core/http/read-record';
import { numberOrZero } from '@/platform/read-value';
import type { ProspectSeaGroup, SeaGroupMembersResult } from '../sea-group';
import { readData, request } from './request';

const readGroup = record<ProspectSeaGroup>(
  { id: number, name: text, is_default: flag, sort_order: number, member_count: number },
  { required: ['id', 'name'] },
);

export const listProspectSeaGroups = async (): Promise<ApiResult<ProspectSeaGroup[]>> =>
  readData(await request('/sea-groups'), listOf(readGroup));

export const createProspectSeaGroup = async (name: string): Promise<ApiResult<ProspectSeaGroup>> =>
  resolveOutcome(
    readData(await request('/sea-groups', jsonRequest('POST', { name })), readGroup),
    listProspectSeaGroups,
    (groups) => groups.find((group) => group.name === name),
  );

/** Rows show the name too: call `triggerProspectGroupCountsChanged` after renaming. */
export const updateProspectSeaGroup = async (
  id: number,
  { name }: { name: string },
): Promise<ApiResult<ProspectSeaGroup>> =>
  readData(await request(`/sea-groups/${id}`, jsonRequest('PUT', { name })), readGroup);

const readMembers = (data: unknown): SeaGroupMembersResult | null => {
  const { sea_group, added, moved, skipped } = (data ?? {}) as Record<string, unknown>;
  const group = readGroup(sea_group);
  return (
    group && {
      sea_group: group,
      added: numberOrZero(added),
      moved: numberOrZero(moved),
      skipped: numberOrZero(skipped),
    }
  );
};

/** Also removes the companies from their current groups. */
export const addProspectSeaGroupMembers = async (
  id: number,
  company_basic_ids: readonly number[],
): Promise<ApiResult<SeaGroupMembersResult>> =>
  readData(
    await request(`/sea-groups/${id}/members`, {
      ...jsonRequest('POST', { company_basic_ids }),
      isRepeatable: true,
    }),
    readMembers,
  );

export const removeProspectSeaGroupMembers = async (
  id: number,
  company_basic_ids: readonly number[],
): Promise<ApiResult<{ removed?: number }>> =>
  readData(
    await request(`/sea-groups/${id}/members/remove`, {
      ...jsonRequest('POST', { company_basic_ids }),
      isRepeatable: true,
    }),
    (data) => {
      if (!data) return null;
      const { removed } = data as { removed?: unknown };
      return typeof removed === 'number' ? { removed } : {};
    },
  );
