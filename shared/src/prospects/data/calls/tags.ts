import { sendChange, type ApiResult } from '@/core/http';
import { readTag, readTags } from '../read-company';
import { QUICK_FILTER, type ProspectFilterCriteria, type ProspectTag } from '../tag';
import type { ProspectListScope } from './companies';
import { parsed, readData, request } from './request';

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

export const createProspectTag = (
  tag: ProspectTagDraft & { tag_type?: typeof QUICK_FILTER },
): Promise<ApiResult<ProspectTag>> =>
  sendChange(
    'POST',
    '/prospect/tags',
    tag,
    {
      isCostly: false,
      isRepetitionRefused: true,
      read: getProspectTags,
      // The position distinguishes it from an older tag of the same name.
      find: (tags) =>
        tags.find(
          ({ name, tag_type, sort_order }) =>
            name === tag.name && (tag_type ?? undefined) === tag.tag_type && sort_order === tag.sort_order,
        ),
    },
    parsed(readTag),
  );

export const updateProspectTag = (
  id: number,
  { name, sort_order, filter_criteria }: ProspectTagDraft,
): Promise<ApiResult<ProspectTag>> =>
  sendChange(
    'PUT',
    `/prospect/tags/${id}`,
    { name, sort_order, filter_criteria },
    'repeatable',
    parsed(readTag),
  );

type QuickFilterDraft = Required<ProspectTagDraft>;
export const createQuickFilterTag = ({
  name,
  sort_order,
  filter_criteria,
}: QuickFilterDraft): Promise<ApiResult<ProspectTag>> =>
  createProspectTag({ name, sort_order, tag_type: QUICK_FILTER, filter_criteria });
export const updateQuickFilterTag: (id: number, filter: QuickFilterDraft) => Promise<ApiResult<ProspectTag>> =
  updateProspectTag;

export const deleteProspectTag = (id: number): Promise<ApiResult> =>
  sendChange('DELETE', `/prospect/tags/${id}`, null, 'repeatable', { noBody: true });
