import { useState } from 'react';
import { showGlobalToast } from '@/design/theme';
import { isKbCreated } from '../api/task-state';
import { buildRefusedText } from '../build/words';
import { useKbBuildGift } from '../build-gift';
import { OnboardingView } from '../onboarding/OnboardingView';
import type { KbOnboardingSource } from '../onboarding/props';
import type { KbUploadHandle } from '../upload/types';
import type { FirstAttempt } from './first-attempt';
import { GiftDialog } from './GiftDialog';
import type { KbPageProps } from './page-props';
import { NO_SPACE, useCreate } from './use-create';

interface FirstBuildProps extends KbPageProps {
  attempt: FirstAttempt | null;
  onAttempt: (attempt: FirstAttempt) => void;
  /** Whoever has left the page finds no form with the reason. */
  isHere: () => boolean;
  onRefusedElsewhere: (attempt: FirstAttempt) => void;
}

/** The page of somebody who has no knowledge base yet. */
export function FirstBuild(props: FirstBuildProps) {
  const {
    overview,
    readings,
    work,
    onboardingUpload: upload,
    onOpenRoute,
    attempt,
    onAttempt,
    isHere,
  } = props;
  const [showsGift, setShowsGift] = useState(false);
  const { showPromo } = useKbBuildGift(true);
  const isFull = readings.space.data?.exhausted === true;
  const create = useCreate(work, isFull, '');

  // One that was accepted and failed later has left nothing behind but its message.
  const { latestTask: last } = overview;
  const failed = last?.status === 'failed' ? last.message || '整理失败，请重试' : null;
  const hasFiles = upload ? upload.busy || upload.state.accepted.length > 0 : false;
  const source = attempt?.source ?? (hasFiles || (failed && last?.mode === 'enrich') ? 'uploads' : 'website');
  const errorOf = (place: KbOnboardingSource) =>
    (attempt?.source === place ? attempt.error : null) ?? (source === place ? failed : null);

  const submit = async (urls: string[]) => {
    onAttempt({ source: 'website', urls, error: null });
    const refusal = await create(urls);
    const ended: FirstAttempt = { source: 'website', urls, error: refusal };
    onAttempt(ended);
    if (!refusal) return;
    if (isHere()) {
      // Built on another device meanwhile: its page takes the place of this form, and of the reason below it.
      const now = await work.refresh();
      if (now && isKbCreated(now)) showGlobalToast(refusal, 'error');
      return;
    }
    props.onRefusedElsewhere(ended);
    showGlobalToast(buildRefusedText(refusal), 'error');
  };
  const submitFiles = async (send: KbUploadHandle['submit']) => {
    onAttempt({ source: 'uploads', urls: attempt?.urls ?? [], error: null });
    const answer = await work.submit({
      mode: 'enrich',
      send: async () =>
        (await send())
          ? { success: true, status: 202, data: true }
          : { success: false, status: 0, error: '', conflict: false, networkError: false },
      taskOf: work.submittedTask,
    });
    return answer.success;
  };
  return (
    <>
      <OnboardingView
        busy={work.isSending}
        error={isFull ? NO_SPACE : errorOf('website')}
        onSubmit={(urls) => void submit(urls)}
        uploadPanel={
          upload
            ? {
                ...upload,
                error: upload.error ?? errorOf('uploads'),
                onSubmit: () => submitFiles(upload.onSubmit),
              }
            : null
        }
        onUploadUnavailable={() => showGlobalToast('上传资料请在桌面端或网页端使用', 'info')}
        writesDisabled={isFull}
        initialWebsiteUrls={attempt?.urls ?? []}
        initialSource={source}
        buildGiftPromo={showPromo}
        onPressBuildGiftPromo={() => setShowsGift(true)}
        {...(onOpenRoute ? { onOpenRoute } : {})}
      />
      <GiftDialog visible={showsGift} onClose={() => setShowsGift(false)} />
    </>
  );
}
