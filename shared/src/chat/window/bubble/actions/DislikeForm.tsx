import { useState } from 'react';
import { defineDraft } from '@/core/auth/define-draft';
import { ControlGroup } from '@/design/controls/group';
import { GeneralInput } from '@/design/controls/input';
import { GeneralModal } from '@/design/controls/modal';
import { GeneralPressable } from '@/design/controls/pressable';
import { useIsPhone } from '@/design/theme';
import { useIsMounted } from '@/platform/use-is-mounted';
import styles from './actions.module.css';
import { giveFeedback, type ActionScope } from './message-actions';
import { FEEDBACK_TAGS, type FeedbackTag } from './message-api';

/** By answer. */
const useBegunDislike = defineDraft<{ tag: FeedbackTag | null; description: string }>('dislike', (begun) =>
  begun.description ? begun : null,
);

/**
 * Asks what was wrong with an answer. It stays open until the service has taken it; what was typed is there again when
 * it was closed before, or made way for a question of the assistant.
 */
export function DislikeForm({ scope, onClose }: { scope: () => ActionScope; onClose: () => void }) {
  const fromBottom = useIsPhone();
  const begun = useBegunDislike(scope().message.id);
  const { tag, description } = begun.value ?? { tag: null, description: '' };
  const [isSending, setIsSending] = useState(false);
  const [asksForTag, setAsksForTag] = useState(false);
  const isStillOpen = useIsMounted();
  const submit = async () => {
    if (!tag) {
      setAsksForTag(true);
      return;
    }
    setIsSending(true);
    const sent = begun.read();
    const isTaken = await giveFeedback(scope(), { type: 'DISLIKE', tag, description });
    setIsSending(false);
    if (!isTaken) return;
    // It may have been opened again by now, and more written.
    if (begun.read() === sent) begun.discard();
    if (isStillOpen()) onClose();
  };
  return (
    <GeneralModal
      visible
      title="反馈"
      titleCenter
      fromBottom={fromBottom}
      singleButton
      confirmText="提交"
      confirmDisabled={isSending || (!tag && !description)}
      onConfirm={submit}
      onClose={onClose}
      formContent={
        <div className={styles.form}>
          <ControlGroup
            className={styles.reasons}
            role="radiogroup"
            label="原因"
            aria-invalid={asksForTag && !tag}
          >
            {FEEDBACK_TAGS.map(({ label, value }) => (
              <GeneralPressable
                key={value}
                className={styles.reason}
                accessibilityRole="radio"
                webDomProps={{ 'aria-checked': value === tag }}
                onPress={() => begun.save({ tag: value, description })}
              >
                {label}
              </GeneralPressable>
            ))}
          </ControlGroup>
          {asksForTag && !tag ? (
            <div className={styles.missing} role="alert">
              请先选择一个原因
            </div>
          ) : null}
          <GeneralInput
            value={description}
            onChangeText={(text) => begun.save({ tag, description: text })}
            multiline
            numberOfLines={5}
            maxLength={300}
            showLimitLength
            backgroundColor="bg_2"
            placeholder="我们想知道你对此回答不满意的原因，你认为更好的回答是什么？"
          />
        </div>
      }
    />
  );
}
