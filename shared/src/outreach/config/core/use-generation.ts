import { useEffect, useRef, useState } from 'react';
import { reasonOf } from '@/core/errors';
import type { ApiResult } from '@/core/http';
import { poll } from '@/core/http/poll';
import { showGlobalToast } from '@/design/theme';
import { useLatest } from '@/platform/use-latest';
import {
  generateOutreachSignature,
  getOutreachConfigGenerateStatus,
  getOutreachProfileGenerateStatus,
  startOutreachConfigGenerate,
  startOutreachProfileGenerate,
} from '../../calls/drafts';
import type { OutreachCoreFieldsV2Props } from '../props';

const POLL_INTERVAL_MS = 1200;
const MAX_POLL_ATTEMPTS = 35;
const UNDO_TOAST_MS = 9000;

interface ProfileJob {
  start: () => Promise<ApiResult<{ job_id: string }>>;
  fetchStatus: (
    id: string,
  ) => Promise<ApiResult<{ status: string; profile?: string; error?: string | null }>>;
  startFailedText: string;
  failedText: string;
  doneText: string;
}

/** Generates the profile from the assistant's prospects; for a new assistant from the selected groups. */
function createProfileJob(props: OutreachCoreFieldsV2Props): ProfileJob {
  const { agentId, targetProfileDescription, seaGroupIds = [], emailAccountId = null, name } = props;
  if (agentId)
    return {
      start: () => startOutreachProfileGenerate(agentId, { existingProfile: targetProfileDescription }),
      fetchStatus: async (id) => {
        const response = await getOutreachProfileGenerateStatus(agentId, id);
        if (response.error !== undefined) return response;
        const { target_profile_description: profile, ...state } = response.data;
        return { ...response, data: { ...state, profile } };
      },
      startFailedText: '当前暂无足够潜客样本可提炼画像',
      failedText: '根据潜客生成画像失败，请手动描述',
      doneText: '已根据当前潜客样本生成触达目标画像',
    };
  return {
    start: () =>
      startOutreachConfigGenerate({ source: 'prospects', seaGroupIds, emailAccountId, agentName: name }),
    fetchStatus: async (id) => {
      const response = await getOutreachConfigGenerateStatus(id);
      if (response.error !== undefined) return response;
      const { draft, ...state } = response.data;
      return { ...response, data: { ...state, profile: draft?.target_profile_description } };
    },
    startFailedText: '暂无可用潜客数据，请先获客或手动填写画像',
    failedText: '暂无足够潜客，请先手动填写目标画像',
    doneText: '已根据当前潜客生成触达目标画像',
  };
}

const CHANGE_CALLBACKS = {
  targetProfileDescription: 'onChangeTargetProfile',
  signature: 'onChangeSignature',
} as const;

const showFailure = (failure: unknown, fallback: string, type: 'warning' | 'error') =>
  showGlobalToast(reasonOf(failure, fallback), type);

/** Generates the target profile and the signature; at most one request for each at a time. */
export function useGeneration(props: OutreachCoreFieldsV2Props) {
  const [isGeneratingProfile, setGeneratingProfile] = useState(false);
  const [isGeneratingSignature, setGeneratingSignature] = useState(false);
  // Results use the latest callbacks and values, since the form may have changed meanwhile.
  const latest = useLatest(props);
  const mountController = useRef<AbortController>(undefined);
  useEffect(() => {
    const controller = new AbortController();
    mountController.current = controller;
    return () => controller.abort();
  }, []);

  /** Replaces a field's text; the toast offers an undo, which works while the form stays open. */
  function replaceWithUndo(field: keyof typeof CHANGE_CALLBACKS, text: string, successText: string): void {
    const change = (value: string) => latest.current[CHANGE_CALLBACKS[field]](value);
    const before = latest.current[field];
    const signal = mountController.current?.signal;
    const undo = () => {
      if (!signal?.aborted) change(before);
    };
    change(text);
    const action = before.trim() ? { label: '撤销', onPress: undo } : undefined;
    showGlobalToast(successText, 'success', UNDO_TOAST_MS, action);
  }

  async function runProfileJob(job: ProfileJob, signal: AbortSignal | undefined): Promise<void> {
    const startResponse = await job.start();
    if (signal?.aborted) return;
    if (startResponse.error !== undefined) return showFailure(startResponse, job.startFailedText, 'warning');
    const { job_id } = startResponse.data;
    const outcome = await poll({
      request: () => job.fetchStatus(job_id),
      // A job that is "done" without a text counts as still running.
      hasEnded: ({ status, profile }) => status === 'failed' || (status === 'done' && !!profile?.trim()),
      intervalMs: POLL_INTERVAL_MS,
      maxRequests: MAX_POLL_ATTEMPTS,
      maxFailures: Infinity,
      signal,
    });
    if (outcome.end === 'aborted') return;
    if (outcome.end !== 'done') return showGlobalToast('画像生成超时，请稍后重试或手动填写', 'warning');
    const { status, profile, error } = outcome.result;
    if (status === 'failed' || !profile) return showGlobalToast(error || job.failedText, 'warning');
    replaceWithUndo('targetProfileDescription', profile, job.doneText);
  }

  return {
    isGeneratingProfile,
    isGeneratingSignature,
    generateProfile: async () => {
      if (props.readOnly || isGeneratingProfile) return;
      const signal = mountController.current?.signal;
      setGeneratingProfile(true);
      await runProfileJob(createProfileJob(props), signal);
      if (!signal?.aborted) setGeneratingProfile(false);
    },
    generateSignature: async () => {
      if (props.readOnly || isGeneratingSignature) return;
      const signal = mountController.current?.signal;
      setGeneratingSignature(true);
      const { emailAccountId = null, companyName = '', agentId } = props;
      const response = await generateOutreachSignature(
        { emailAccountId, companyName: companyName.trim() },
        agentId,
      );
      if (signal?.aborted) return;
      setGeneratingSignature(false);
      if (response.error !== undefined || !response.data.html)
        return showFailure(response, '生成签名失败，请手动输入或绑定邮箱后重试', 'error');
      replaceWithUndo('signature', response.data.html, '已根据已验证账号信息生成签名');
    },
  };
}
