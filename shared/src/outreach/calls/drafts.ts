import { isRecord } from '@/platform/is-record';
import { readData } from '@/agents/calls/read-data';
import { apiCall, jsonRequest, type ApiResult } from '@/core/http';
import { anyRecord, listOf, number, recordWithoutNulls, type Reader } from '@/core/http/read-record';
import type {
  KbDraftFailureReason,
  OutreachConfigDraft,
  OutreachEmailPreview,
  OutreachEmailPreviewRequest,
  OutreachKbDraft,
} from '../model/config-draft';
import type { OutreachPromptSlots } from '../model/form';

/** What the service writes for the user. Longer work is a job, whose state is asked for until it is "done" or "failed". */

const post = (path: string, body: object) => apiCall(path, jsonRequest('POST', body));
const readJob = (answer: ApiResult, missing: string) =>
  readData<{ job_id: string }>(answer, missing, (job) => (job.job_id ? job : undefined));

export const generateOutreachSignature = async (
  from: {
    emailAccountId?: number | null;
    companyName?: string;
    senderName?: string;
    senderTitle?: string;
  },
  agentId?: number | null,
): Promise<ApiResult<{ html: string }>> =>
  readData(
    await post(`/outreach/agents/${agentId && agentId > 0 ? `${agentId}/` : ''}signature:generate`, {
      email_account_id: from.emailAccountId ?? null,
      company_name: from.companyName ?? '',
      sender_name: from.senderName ?? '',
      sender_title: from.senderTitle ?? '',
    }),
    '生成邮件签名失败',
  );

export const startOutreachConfigGenerate = async (from: {
  source: 'kb' | 'prospects';
  seaGroupIds?: readonly number[];
  companyBasicIds?: readonly number[];
  emailAccountId?: number | null;
  agentName?: string;
}): Promise<ApiResult<{ job_id: string }>> =>
  readJob(
    await post('/outreach/agents/config:generate', {
      source: from.source,
      sea_group_ids: from.seaGroupIds ?? [],
      company_basic_ids: from.companyBasicIds ?? [],
      email_account_id: from.emailAccountId ?? null,
      agent_name: from.agentName ?? '',
    }),
    '启动配置生成失败',
  );
interface ConfigGenerateStatus {
  status: 'done' | 'failed' | (string & {});
  step?: string;
  draft?: OutreachConfigDraft | null;
  error?: string | null;
}
/** Whatever could not be drafted is left out, and is as usual. */
const readDraft = recordWithoutNulls<Pick<OutreachConfigDraft, 'email_steps' | 'workdays'>>({
  email_steps: listOf(anyRecord as Reader<never>),
  workdays: listOf(number),
}) as Reader<OutreachConfigDraft>;
export const getOutreachConfigGenerateStatus = async (
  job_id: string,
): Promise<ApiResult<ConfigGenerateStatus>> =>
  readData<ConfigGenerateStatus>(
    await apiCall('/outreach/agents/config:generate/status', {}, { job_id }),
    '查询配置生成进度失败',
    (job) => ({ ...job, draft: readDraft(job.draft) }),
  );

const profilePath = (agentId: number) => `/outreach/agents/${agentId}/profile:generate`;
export const startOutreachProfileGenerate = async (
  agentId: number,
  from: { seaGroupIds?: readonly number[]; existingProfile?: string; existingExclude?: string } = {},
): Promise<ApiResult<{ job_id: string }>> =>
  readJob(
    await post(profilePath(agentId), {
      sea_group_ids: from.seaGroupIds ?? [],
      existing_profile: from.existingProfile ?? '',
      existing_exclude: from.existingExclude ?? '',
    }),
    '启动画像生成失败',
  );
interface ProfileGenerateStatus {
  status: 'done' | 'failed' | (string & {});
  target_profile_description?: string;
  error?: string | null;
}
export const getOutreachProfileGenerateStatus = async (
  agentId: number,
  job_id: string,
): Promise<ApiResult<ProfileGenerateStatus>> =>
  readData(await apiCall(`${profilePath(agentId)}/status`, {}, { job_id }), '查询画像生成进度失败');

/** Cancelled by its signal it fails silently, as every request does; `readKbDraftFailureReason` reads a refusal. */
export const draftOutreachConfigFromKb = async ({
  signal,
  ...form
}: {
  prompt_slots: OutreachPromptSlots;
  name: string;
  signal?: AbortSignal;
}): Promise<ApiResult<OutreachKbDraft>> =>
  readData<OutreachKbDraft>(
    await apiCall('/agents/outreach/preferences/kb-draft', {
      ...jsonRequest('POST', form),
      ...(signal ? { signal } : {}),
    }),
    undefined,
    (draft) => (isRecord(draft) ? draft : undefined),
  );

const REASONS: readonly KbDraftFailureReason[] = [
  'building',
  'no_binding',
  'read_failed',
  'session_failed',
  'empty_draft',
];
export function readKbDraftFailureReason(body: unknown): KbDraftFailureReason | null {
  const details = isRecord(body) && isRecord(body['details']) ? body['details'] : {};
  return REASONS.find((reason) => reason === details['reason']) ?? null;
}

export const previewOutreachEmail = async (
  request: OutreachEmailPreviewRequest,
): Promise<ApiResult<OutreachEmailPreview>> =>
  readData<OutreachEmailPreview>(
    await post('/agents/linkedin_outreach/email-preview', request),
    undefined,
    (mail) =>
      typeof mail.body_text === 'string' && isRecord(mail.sample_prospect)
        ? { ...mail, subject: mail.subject ?? '' }
        : undefined,
  );

export const renderOutreachSignature = async (
  signature_html: string,
): Promise<ApiResult<{ html: string; plain_text: string; warnings: string[] }>> =>
  readData(await post('/outreach/email/signature/render', { signature_html }));
