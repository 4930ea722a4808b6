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
const UNDO_FOR_MS = 9000;

interface ProfileJob {
  start: () => Promise<ApiResult<{ job_id: string }>>;
  ask: (id: string) => Promise<ApiResult<{ status: string; profile?: string; error?: string | null }>>;
  refused: string;
  failed: string;
  done: string;
}

/** Of the assistant's own prospects; a new one has none yet and goes by the chosen groups. */
function profileJob(props: OutreachCoreFieldsV2Props): ProfileJob {
  const { agentId, targetProfileDescription, seaGroupIds = [], emailAccountId = null, name } = props;
  if (agentId && agentId > 0)
    return {
      start: () => startOutreachProfileGenerate(agentId, { existingProfile: targetProfileDescription }),
      ask: async (id) => {
        const response = await getOutreachProfileGenerateStatus(agentId, id);
        if (response.error !== undefined) return response;
        const { target_profile_description: profile, ...state } = response.data;
        return { ...response, data: { ...state, ...(profile ? { profile } : {}) } };
      },
      refused: '当前暂无足够潜客样本可提炼画像',
      failed: '根据潜客生成画像失败，请手动描述',
      done: '已根据当前潜客样本生成触达目标画像',
    };
  return {
    start: () =>
      startOutreachConfigGenerate({ source: 'prospects', seaGroupIds, emailAccountId, agentName: name }),
    ask: async (id) => {
      const response = await getOutreachConfigGenerateStatus(id);
      if (response.error !== undefined) return response;
      const { draft, ...state } = response.data;
      const profile = draft?.target_profile_description;
      return { ...response, data: { ...state, ...(profile ? { profile } : {}) } };
    },
    refused: '暂无可用潜客数据，请先获客或手动填写画像',
    failed: '暂无足够潜客，请先手动填写目标画像',
    done: '已根据当前潜客生成触达目标画像',
  };
}

const say = (failure: unknown, fallback: string, type: 'warning' | 'error') =>
  showGlobalToast(reasonOf(failure, fallback), type);

/** What the assistant writes for the user: the target profile and the signature, one of each at a time. */
export function useGeneration(props: OutreachCoreFieldsV2Props) {
  const [isProfiling, setProfiling] = useState(false);
  const [isSigning, setSigning] = useState(false);
  // An answer is written through the callbacks of its own time: the form may have moved on.
  const latest = useLatest(props);
  const shown = useRef<AbortController>(undefined);
  useEffect(() => {
    const controller = new AbortController();
    shown.current = controller;
    return () => controller.abort();
  }, []);

  /** Takes the place of what was there; the notice brings that back, as long as the same form is open. */
  function replace(
    field: 'targetProfileDescription' | 'signature',
    change: 'onChangeTargetProfile' | 'onChangeSignature',
    text: string,
    done: string,
  ): void {
    const before = latest.current[field];
    const signal = shown.current?.signal;
    const undo = () => {
      if (!signal?.aborted) latest.current[change](before);
    };
    latest.current[change](text);
    const action = before.trim() ? { label: '撤销', onPress: undo } : undefined;
    showGlobalToast(done, 'success', UNDO_FOR_MS, action);
  }

  async function writeProfile(job: ProfileJob, signal: AbortSignal | undefined): Promise<void> {
    const started = await job.start();
    if (signal?.aborted) return;
    if (started.error !== undefined) return say(started, job.refused, 'warning');
    const { job_id } = started.data;
    const ended = await poll({
      ask: () => job.ask(job_id),
      ended: ({ status, profile }) => status === 'failed' || (status === 'done' && !!profile?.trim()),
      every: POLL_INTERVAL_MS,
      atMost: MAX_POLL_ATTEMPTS,
      failuresAllowed: Infinity,
      ...(signal ? { signal } : {}),
    });
    if (ended.end === 'aborted') return;
    if (ended.end !== 'done') return showGlobalToast('画像生成超时，请稍后重试或手动填写', 'warning');
    const { status, profile, error } = ended.answer;
    if (status === 'failed' || !profile) return showGlobalToast(error || job.failed, 'warning');
    replace('targetProfileDescription', 'onChangeTargetProfile', profile, job.done);
  }

  return {
    isProfiling,
    isSigning,
    generateProfile: async () => {
      if (props.readOnly || isProfiling) return;
      const signal = shown.current?.signal;
      setProfiling(true);
      await writeProfile(profileJob(props), signal);
      if (!signal?.aborted) setProfiling(false);
    },
    generateSignature: async () => {
      if (props.readOnly || isSigning) return;
      const signal = shown.current?.signal;
      setSigning(true);
      const { emailAccountId = null, companyName = '', agentId } = props;
      const response = await generateOutreachSignature(
        { emailAccountId, companyName: companyName.trim() },
        agentId,
      );
      if (signal?.aborted) return;
      setSigning(false);
      if (response.error !== undefined || !response.data.html)
        return say(response, '生成签名失败，请手动输入或绑定邮箱后重试', 'error');
      replace('signature', 'onChangeSignature', response.data.html, '已根据已验证账号信息生成签名');
    },
  };
}
