import { useState } from 'react';
import { loadedData } from '@/core/reading';
import { showGlobalToast } from '@/design/theme';
import { isKbCreated } from '../api/task-state';
import { buildRefusedText } from '../build/labels';
import { useKbBuildGift } from '../build-gift';
import { OnboardingView } from '../onboarding/OnboardingView';
import type { KbOnboardingSource } from '../onboarding/props';
import type { KbUploadHandle } from '../upload/types';
import type { FirstAttempt } from './first-attempt';
import { GiftDialog } from './GiftDialog';
import type { KbPageProps } from './page-props';
import { NO_SPACE, useBuildFromSites } from './use-build-from-sites';

interface FirstBuildProps extends KbPageProps {
  attempt: FirstAttempt | null;
  onAttempt: (attempt: FirstAttempt) => void;
  /** Whether the page is still open; otherwise errors are shown as toasts. */
  isMounted: () => boolean;
  onFailedAfterLeaving: (attempt: FirstAttempt) => void;
}

/** Creates the first knowledge base. */
export function FirstBuild(props: FirstBuildProps) {
  const {
    overview,
    readings,
    taskRunner,
    onboardingUpload: upload,
    onOpenRoute,
    attempt,
    onAttempt,
    isMounted,
  } = props;
  const [isGiftOpen, setGiftOpen] = useState(false);
  const { showPromo } = useKbBuildGift(true);
  const isFull = loadedData(readings.space)?.exhausted === true;
  const buildFromSites = useBuildFromSites(taskRunner, isFull);

  const { latestTask: lastTask } = overview;
  const earlierTaskId = lastTask?.taskId;
  const hasFiles = upload ? upload.busy || upload.state.accepted.length > 0 : false;
  // Of a build that failed after it was accepted, only the message is left.
  const hasFailed = lastTask?.status === 'failed' && attempt?.earlierTaskId !== earlierTaskId;
  const failedSource = hasFailed ? (lastTask.mode === 'enrich' ? 'uploads' : 'website') : null;
  /** The tab of the last attempt, which is open at first. */
  const source = attempt?.source ?? (hasFiles ? 'uploads' : (failedSource ?? 'website'));
  const errorOf = (option: KbOnboardingSource) =>
    (attempt?.source === option ? attempt.error : null) ??
    (failedSource === option ? lastTask?.message || '整理失败，请重试' : null);

  const submit = async (urls: string[]) => {
    const sent: FirstAttempt = { source: 'website', error: null, earlierTaskId };
    onAttempt(sent);
    const error = await buildFromSites(urls);
    if (!error) return;
    const failedAttempt = { ...sent, error };
    onAttempt(failedAttempt);
    if (isMounted()) {
      // If another device has built one meanwhile, its page replaces this form and the error in it.
      const current = await taskRunner.refresh();
      if (current && isKbCreated(current)) showGlobalToast(error, 'error');
      return;
    }
    props.onFailedAfterLeaving(failedAttempt);
    showGlobalToast(buildRefusedText(error), 'error');
  };
  const submitFiles = async (send: KbUploadHandle['submit']) => {
    onAttempt({ source: 'uploads', error: null, earlierTaskId });
    const response = await taskRunner.submit({
      mode: 'enrich',
      // The file selection shows its errors itself.
      request: async () =>
        (await send())
          ? { success: true, status: 202, data: true }
          : { success: false, status: 0, error: '', conflict: false, networkError: false },
      taskOf: taskRunner.submittedTask,
    });
    return response.success;
  };
  return (
    <>
      <OnboardingView
        busy={taskRunner.isSending}
        error={isFull ? NO_SPACE : errorOf('website')}
        onSubmit={(urls) => void submit(urls)}
        uploadPanel={
          upload
            ? {
                ...upload,
                // Newly selected files have not failed yet.
                error: isFull ? NO_SPACE : (upload.error ?? (hasFiles ? null : errorOf('uploads'))),
                onSubmit: () => submitFiles(upload.onSubmit),
              }
            : null
        }
        onUploadUnavailable={() => showGlobalToast('上传资料请在桌面端或网页端使用', 'info')}
        writesDisabled={isFull}
        initialSource={source}
        buildGiftPromo={showPromo}
        onPressBuildGiftPromo={() => setGiftOpen(true)}
        {...(onOpenRoute ? { onOpenRoute } : {})}
      />
      <GiftDialog visible={isGiftOpen} onClose={() => setGiftOpen(false)} />
    </>
  );
}
