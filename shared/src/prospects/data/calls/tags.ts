import { apiCall, jsonRequest, type ApiResult } from '@/core/http';
import { missingAsDeleted, resolveOutcome } from '@/core/http/lost-response';
import { readTag, readTags } from '../read-company';
import { QUICK_FILTER, type ProspectFilterCriteria, type ProspectTag } from '../tag';
import type { ProspectListScope } from './companies';
import { readData, request } from './request';

interface ProspectTagDraft {
  name: string;
  sort_order: number;
  /** Only for saved filters. */
  filter_criteria?: ProspectFilterCriteria;
}

/** Excludes deleted tags. */
export const getProspectTags = async ({
  specific_user_id,
}: Pick<ProspectListScope, 'specific_user_id'> = {}): Promise<ApiResult<ProspectTag[]>> =>
  readData(await request('/tags', {}, { specific_user_id: specific_user_id || undefined }), (data) =>
    readTags(data)?.filter((tag) => !tag.is_deleted),
  );

export const createProspectTag = async (
  tag: ProspectTagDraft & { tag_type?: typeof QUICK_FILTER },
): Promise<ApiResult<ProspectTag>> =>
  resolveOutcome(
    readData(await request('/tags', jsonRequest('POST', tag)), readTag),
    getProspectTags,
    // An older tag of the same name has another position; a saved filter may have other conditions.
    (tags) =>
      tags.find(
        ({ name, tag_type, sort_order }) =>
          name === tag.name && (tag_type ?? undefined) === tag.tag_type && sort_order === tag.sort_order,
      ),
  );

export const updateProspectTag = async (
  id: number,
  { name, sort_order, filter_criteria }: ProspectTagDraft,
): Promise<ApiResult<ProspectTag>> =>
  readData(await request(`/tags/${id}`, jsonRequest('PUT', { name, sort_order, filter_criteria })), readTag);

type QuickFilterDraft = Required<ProspectTagDraft>;
export const createQuickFilterTag = ({
  name,
  sort_order,
  filter_criteria,
}: QuickFilterDraft): Promise<ApiResult<ProspectTag>> =>
  createProspectTag({ name, sort_order, tag_type: QUICK_FILTER, filter_criteria });
export const updateQuickFilterTag: (id: number, filter: QuickFilterDraft) => Promise<ApiResult<ProspectTag>> =
  updateProspectTag;

export const deleteProspectTag = async (id: number): Promise<ApiResult> =>
  missingAsDeleted(await apiCall(`/prospect/tags/${id}`, { method: 'DELETE' }, null, 'web', true));
