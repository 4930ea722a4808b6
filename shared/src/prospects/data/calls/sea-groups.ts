import { sendChange, type ApiResult } from '@/core/http';
import { flag, listOf, number, record, text } from '@/core/http/read-record';
import { numberOrZero } from '@/platform/read-value';
import type { ProspectSeaGroup, SeaGroupMembersResult } from '../sea-group';
import { parsed, readData, request } from './request';

const readGroup = record<ProspectSeaGroup>(
  { id: number, name: text, is_default: flag, sort_order: number, member_count: number },
  { required: ['id', 'name'] },
);

export const listProspectSeaGroups = async (): Promise<ApiResult<ProspectSeaGroup[]>> =>
  readData(await request('/sea-groups'), listOf(readGroup));

export const createProspectSeaGroup = (name: string): Promise<ApiResult<ProspectSeaGroup>> =>
  sendChange(
    'POST',
    '/prospect/sea-groups',
    { name },
    {
      isCostly: false,
      read: listProspectSeaGroups,
      idsOf: (groups) => groups.map(({ id }) => id),
      find: (groups, isNew) => groups.find((group) => group.name === name && isNew(group.id)),
    },
    parsed(readGroup),
  );

/** Rows show the name too: call `triggerProspectGroupCountsChanged` after renaming. */
export const updateProspectSeaGroup = (
  id: number,
  { name }: { name: string },
): Promise<ApiResult<ProspectSeaGroup>> =>
  sendChange('PUT', `/prospect/sea-groups/${id}`, { name }, 'repeatable', parsed(readGroup));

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
export const addProspectSeaGroupMembers = (
  id: number,
  company_basic_ids: readonly number[],
): Promise<ApiResult<SeaGroupMembersResult>> =>
  sendChange(
    'POST',
    `/prospect/sea-groups/${id}/members`,
    { company_basic_ids },
    'repeatable',
    parsed(readMembers),
  );

export const removeProspectSeaGroupMembers = (
  id: number,
  company_basic_ids: readonly number[],
): Promise<ApiResult<{ removed?: number }>> =>
  sendChange(
    'POST',
    `/prospect/sea-groups/${id}/members/remove`,
    { company_basic_ids },
    'repeatable',
    parsed((data) => {
      if (!data) return null;
      const { removed } = data as { removed?: unknown };
      return typeof removed === 'number' ? { removed } : {};
    }),
  );
