/*
 * Defines the draft of a feedback and draws the form that edits it. Choice and text are kept in
 * the draft instead of component state, so they outlast the form; only the sending flag and the
 * reference to the card are local. Picking an option saves a new draft, which puts the text field
 * under that option and enables the submit button. Submitting hands both values to the caller,
 * which closes the form by discarding the draft.
 */
import { useRef, useState } from 'react';
import { defineDraft } from '@/core/auth/define-draft';
import { Button } from '@/design/controls/button';
import { ControlGroup } from '@/design/controls/group';
import { GeneralInput } from '@/design/controls/input';
import { GeneralPressable } from '@/design/controls/pressable';
import { CHOICE_LABEL, CHOICES, SCENE_COPY, type KbQuality } from './feedback-copy';
import type { FeedbackScene } from './feedback-scene';
import styles from './feedback.module.css';

interface FeedbackDraft {
  /**
   * Null until an option is picked; until then there is no text field and nothing can be
   * submitted.
   */
  choice: KbQuality | null;
  comment: string;
}
/**
 * Shared by all cards, so it must not be changed in place; the form saves a new object for each
 * edit.
 */
export const NO_FEEDBACK: FeedbackDraft = { choice: null, comment: '' };
/** Stored by answer, because the card is unmounted with its row and when a newer answer arrives. */
export const useFeedbackDraft = defineDraft<FeedbackDraft>('feedback', (draft) =>
  draft.comment ? draft : null,
);

/**
 * Milliseconds between a choice and the scrolling. The saved draft must have been rendered by
 * then, because only that render marks the new option with `data-chosen`.
 */
const SETTLED_MS = 100;

export function FeedbackForm({
  scene,
  draft,
  onDismiss,
  onSubmit,
}: {
  scene: FeedbackScene;
  draft: ReturnType<typeof useFeedbackDraft>;
  onDismiss: () => void;
  /** Resolves when the service has responded; after a failure the form keeps its text. */
  onSubmit: (choice: KbQuality, comment: string) => Promise<void>;
}) {
  const { choice, comment } = draft.value ?? NO_FEEDBACK;
  const [isSending, setIsSending] = useState(false);
  const { label, question, hint, placeholder } = SCENE_COPY[scene];
  const card = useRef<HTMLDivElement>(null);
  // Picking the current option again must do nothing, as saving would empty its text. Another
  // option starts with an empty text. When the timer fires, the card may be gone, hence the
  // optional calls; "nearest" scrolls only as far as needed, and not at all if the option is in
  // full view.
  const choose = (next: KbQuality) => {
    if (next === choice) return;
    draft.save({ choice: next, comment: '' });
    // The field makes the card longer, and the chat, which follows its end, moves the answer out of a low window.
    setTimeout(
      () => card.current?.querySelector('[data-chosen]')?.scrollIntoView?.({ block: 'nearest' }),
      SETTLED_MS,
    );
  };
  // Does nothing without a choice or while a request is running, the same conditions that disable
  // the button.
  const submit = async () => {
    if (!choice || isSending) return;
    setIsSending(true);
    await onSubmit(choice, comment);
    // Also reached after a failed submission, because `onSubmit` resolves then too; the button
    // becomes usable again with the text unchanged.
    setIsSending(false);
  };
  // In the options below, `|| undefined` removes `data-chosen` from those not chosen. A plain
  // false would be written as the text "false", and the selector used for scrolling, which tests
  // only whether the attribute exists, would match the first option every time.
  return (
    <div ref={card} className={styles.card}>
      <div className={styles.top}>
        <small>{label} · 企业档案</small>
        <strong>{question}</strong>
        <button type="button" aria-label="关闭反馈" className={styles.close} onClick={onDismiss}>
          ×
        </button>
      </div>
      <ControlGroup role="radiogroup" label={question} className={styles.choices}>
        {CHOICES.map((value) => (
          <div key={value} className={styles.choice} data-chosen={value === choice || undefined}>
            <GeneralPressable
              className={styles.option}
              hoverEnabled={false}
              accessibilityRole="radio"
              accessibilityLabel={`${CHOICE_LABEL[value]}：${hint[value]}`}
              webDomProps={{ 'aria-checked': value === choice }}
              onPress={() => choose(value)}
            >
              <i />
              <strong>{CHOICE_LABEL[value]}</strong>
              <small>{hint[value]}</small>
            </GeneralPressable>
            {value === choice ? (
              <GeneralInput
                value={comment}
                onChangeText={(text) => draft.save({ choice, comment: text })}
                multiline
                numberOfLines={2}
                maxLength={1000}
                fontSize={14}
                backgroundColor="bg_1"
                placeholder={placeholder[value]}
              />
            ) : null}
          </div>
        ))}
      </ControlGroup>
      <div className={styles.foot}>
        <Button tone="primary" size="small" disabled={!choice || isSending} onClick={() => void submit()}>
          {isSending ? '提交中…' : '提交反馈'}
        </Button>
        <Button tone="quiet" size="small" onClick={onDismiss}>
          跳过
        </Button>
        <small>反馈只用于改进产品，不会影响你的数据。</small>
      </div>
    </div>
  );
}
