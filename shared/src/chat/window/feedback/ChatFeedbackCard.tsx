/*
 * Takes the user from a folded question through the form to the thanks. A message is first mapped
 * to a scene, and without one nothing is drawn; the mounted card then finds out whether it may ask
 * and whether this answer already has feedback. The draft lives outside the card and goes before
 * the stage, which decides what is drawn when there is no draft. Leaving the form for good
 * therefore takes both steps: discarding the draft and setting the stage.
 */
import { memo, useEffect, useState } from 'react';
import { showGlobalToast } from '@/design/theme';
import { getProductFeedbackStatus, markFeedbackDismissed, submitProductFeedback } from '@/feedback/api';
import { canAskForFeedback } from '@/feedback/can-ask';
import { reportPromptShown } from '@/feedback/shown-marker';
import type { ChatMessage, MessageId } from '@/conversation/types';
import { SCENE_COPY, SCENE_RATING, SCENE_TAG, type KbQuality } from './feedback-copy';
import { resolveFeedbackScene, type FeedbackScene } from './feedback-scene';
import styles from './feedback.module.css';
import { FeedbackForm, NO_FEEDBACK, useFeedbackDraft } from './FeedbackForm';

/** The state of the card while its form is closed. The form is open as long as it has a draft, even an empty one. */
type Stage = 'hidden' | 'folded' | 'thanks' | 'dismissed';

/** Asks under the newest answer whether the company profile has improved it. */
export const ChatFeedbackCard = memo(function ChatFeedbackCard({
  message,
  enabled = true,
}: {
  message: ChatMessage;
  enabled?: boolean;
}) {
  const scene = resolveFeedbackScene(message);
  // Disabling unmounts the card and loses its stage, but not the draft. The key gives a different
  // scene a new card that starts hidden.
  return enabled && scene ? <SceneCard key={scene} scene={scene} messageId={message.id} /> : null;
});

function SceneCard({ scene, messageId }: { scene: FeedbackScene; messageId: MessageId }) {
  const draft = useFeedbackDraft(messageId);
  const { discard } = draft;
  const [stage, setStage] = useState<Stage>('hidden');
  useEffect(() => {
    // Cleared by the cleanup, so that a response arriving after unmounting, or for an earlier
    // message, changes nothing. It has to be checked again after each `await`.
    let isCurrent = true;
    const ask = async () => {
      if (!(await canAskForFeedback(scene)) || !isCurrent) return;
      // Only a hidden card is unfolded. With a stored draft the form is open from the start, so
      // the user may have dismissed or submitted it during the wait, and the question must not
      // come back.
      setStage((current) => (current === 'hidden' ? 'folded' : current));
      const { data, error } = await getProductFeedbackStatus(scene, String(messageId));
      if (!isCurrent) return;
      // A failed status request counts as not submitted: the question stays and is reported as
      // shown.
      if (error === undefined && data.submitted) {
        discard();
        setStage('thanks');
      } else reportPromptShown(scene, `chat_${messageId}`);
    };
    void ask();
    return () => {
      isCurrent = false;
    };
  }, [scene, messageId, discard]);

  // Closes the card without waiting for the service. "dismissed" draws nothing, just like
  // "hidden", but the pending check above can no longer unfold it.
  const dismiss = () => {
    discard();
    markFeedbackDismissed(scene);
    setStage('dismissed');
  };
  const submit = async (choice: KbQuality, comment: string) => {
    // A comment of spaces only becomes empty, and `content` is then left out of the request.
    const content = comment.trim();
    const response = await submitProductFeedback({
      source: 'chat_card',
      scene,
      subject_type: 'message',
      subject_id: String(messageId),
      rating: SCENE_RATING[choice],
      tags: [SCENE_TAG[choice]],
      ...(content ? { content } : {}),
      kb_used: true,
      context: { kb_quality: choice },
    });
    // Returns normally after a failure and leaves the draft alone, so the form stays open with its
    // text and can be sent again.
    if (response.error !== undefined) {
      showGlobalToast('提交失败，请稍后重试', 'error');
      return;
    }
    discard();
    setStage('thanks');
  };

  // Tested before the stage, so a stored draft opens the form while the stage is still hidden.
  if (draft.value) return <FeedbackForm scene={scene} draft={draft} onDismiss={dismiss} onSubmit={submit} />;
  if (stage === 'folded') {
    return (
      <div className={styles.folded}>
        <span>{SCENE_COPY[scene].question}</span>
        <button
          type="button"
          aria-label="填写反馈"
          className={styles.opinion}
          onClick={() => draft.save(NO_FEEDBACK)}
        >
          说说看法
        </button>
        <button type="button" aria-label="关闭反馈" className={styles.close} onClick={dismiss}>
          ×
        </button>
      </div>
    );
  }
  if (stage !== 'thanks') return null;
  return (
    <div className={styles.card} role="status">
      <strong>已收到，感谢反馈。</strong>
      <small>运营会查看这条反馈；优质反馈会由运营人工赠送小鱼干，到账以站内信为准。</small>
    </div>
  );
}
