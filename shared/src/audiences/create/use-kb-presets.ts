import { useMemo, useState } from 'react';
import { toUserMessage } from '@/core/errors';
import { loadedData, useReading } from '@/core/reading';
import { useRepeatedly } from '@/core/reading/use-repeatedly';
import { getKbAudiencePresets } from '@/knowledge-base/api/client';
import type { KbOverview } from '@/knowledge-base/api/records';
import { isKbOverviewReady, isKbTaskInProgress, KB_BUILDING_POLL_MS } from '@/knowledge-base/api/task-state';
import { useKbOverview } from '@/knowledge-base/use-kb-overview';
import { MIN_AWAY_MS } from '@/platform/on-return';
import { useOnReturn } from '@/platform/use-on-return';
import { readPresets } from './presets';

const AUDIENCE_PRESET_POLL_MS = 2500;

function stateOf(overview: KbOverview): 'ready' | 'building' | 'none' {
  if (isKbOverviewReady(overview)) return 'ready';
  // `onboarding` stays "ready" while an existing knowledge base is rebuilt.
  return overview.onboarding === 'ready' || overview.onboarding === 'building' ? 'building' : 'none';
}

/** The state of the user's knowledge base and the presets based on it. */
export function useKbPresets() {
  const reading = useKbOverview();
  const { failure: kbFailure, retry: retryKb } = reading;
  const overview = loadedData(reading);
  const kbState = overview && stateOf(overview);
  // Shows the presets as soon as the knowledge base is ready.
  useRepeatedly(retryKb, isKbTaskInProgress(overview?.latestTask?.status) ? KB_BUILDING_POLL_MS : null);
  // It may have been built on another device.
  useOnReturn(retryKb, kbState === 'none' ? MIN_AWAY_MS : null);
  const presetsReading = useReading(
    kbState === 'ready' ? ['knowledge base', 'audience presets'] : null,
    getKbAudiencePresets,
  );
  const { status, presets, kbTitle, sourceUpdatedAt } = loadedData(presetsReading) ?? {};
  const isGenerating = status === 'generating';
  useRepeatedly(
    presetsReading.retry,
    isGenerating && !presetsReading.failure ? AUDIENCE_PRESET_POLL_MS : null,
  );
  const [isRetrying, setRetrying] = useState(false);
  return {
    /** Undefined until the first load has succeeded. */
    kbState,
    hasKbFailed: kbFailure !== null,
    retryKb,
    title: kbTitle?.trim() || overview?.kb?.title?.trim() || '我的企业档案',
    // The date of the last build is only a substitute, so it is not shown while the profile's own date is loading.
    updatedAt: presetsReading.isLoading ? undefined : (sourceUpdatedAt ?? overview?.stats?.lastBuildAt),
    presets: useMemo(() => readPresets(presets) ?? [], [presets]),
    status,
    isLoading: presetsReading.isLoading || isRetrying,
    isGenerating,
    error:
      presetsReading.failure &&
      toUserMessage(presetsReading.failure, { fallback: '客群方案读取失败' }).message,
    /** Loads the presets again and shows the loading state instead of the error. */
    async retryPresets() {
      setRetrying(true);
      await presetsReading.retry();
      setRetrying(false);
    },
  };
}
export type KbPresets = ReturnType<typeof useKbPresets>;
