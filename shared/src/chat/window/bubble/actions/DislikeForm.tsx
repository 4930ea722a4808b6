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

/** One draft for each answer. */
const useDislikeDraft = defineDraft<{ tag: FeedbackTag | null; description: string }>('dislike', (draft) =>
  draft.description ? draft : null,
);

/** Asks for the reason of a dislike. Stays open until the service accepts it or the user closes it, which keeps the text. */
export function DislikeForm({ getScope, onClose }: { getScope: () => ActionScope; onClose: () => void }) {
  const fromBottom = useIsPhone();
  const draft = useDislikeDraft(getScope().message.id);
  const { tag, description } = draft.value ?? { tag: null, description: '' };
  const [isSending, setIsSending] = useState(false);
  const [isTagMissing, setTagMissing] = useState(false);
  const isMounted = useIsMounted();
  const submit = async () => {
    if (!tag) {
      setTagMissing(true);
      return;
    }
    setIsSending(true);
    const submittedDraft = draft.read();
    const isAccepted = await giveFeedback(getScope(), { type: 'DISLIKE', tag, description });
    setIsSending(false);
    if (!isAccepted) return;
    // Keeps text typed after the form was closed and opened again.
    if (draft.read() === submittedDraft) draft.discard();
    if (isMounted()) onClose();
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
            aria-invalid={isTagMissing && !tag}
          >
            {FEEDBACK_TAGS.map(({ label, value }) => (
              <GeneralPressable
                key={value}
                className={styles.reason}
                accessibilityRole="radio"
                webDomProps={{ 'aria-checked': value === tag }}
                onPress={() => draft.save({ tag: value, description })}
              >
                {label}
              </GeneralPressable>
            ))}
          </ControlGroup>
          {isTagMissing && !tag ? (
            <div className={styles.missing} role="alert">
              请先选择一个原因
            </div>
          ) : null}
          <GeneralInput
            value={description}
            onChangeText={(text) => draft.save({ tag, description: text })}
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
