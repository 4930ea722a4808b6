import { X } from 'lucide-react';
import { useState } from 'react';
import { GeneralPressable } from '@/design/controls/pressable';
import { showGlobalToast } from '@/design/theme';
import { markFeedbackDismissed, submitProductFeedback } from './api';
import styles from './feedback.module.css';
import { FollowUp, type Reason } from './FollowUp';

export interface Answer {
  key: string;
  label: string;
  rating: number;
  tags?: readonly string[];
}

export interface Question {
  scene: string;
  source: string;
  question: string;
  options: readonly Answer[];
  /** The answers that lead to a follow-up question. */
  followUpKeys?: readonly string[];
  followUpTags?: readonly { label: string; value: string }[];
  followUpPlaceholder?: string;
  subjectType?: string;
  subjectId?: string;
  kbUsed?: boolean;
  context?: Record<string, unknown>;
}

interface QuestionBoxProps extends Question {
  isCard: boolean;
  /** Called with whether there is unsent text. */
  onWriting: (isWriting: boolean) => void;
  onAnswered: () => void;
  onDismissed: () => void;
}

const NO_REASON: Reason = { tags: [], text: '' };

/** A question with its answers, a follow-up for some of them, and a confirmation. */
export function QuestionBox({ isCard, onWriting, onAnswered, onDismissed, ...question }: QuestionBoxProps) {
  const { scene, options, followUpKeys = [] } = question;
  const [answerToExplain, setAnswerToExplain] = useState<Answer | null>(null);
  /** Reasons by answer, so that they are only sent with their own answer. */
  const [reasons, setReasons] = useState<Record<string, Reason>>({});
  const [isSending, setSending] = useState(false);
  const [isSent, setSent] = useState(false);

  const send = async (answer: Answer, { tags, text }: Reason = NO_REASON) => {
    if (isSending) return;
    setSending(true);
    const { error } = await submitProductFeedback({
      source: question.source,
      scene,
      subject_type: question.subjectType,
      subject_id: question.subjectId,
      rating: answer.rating,
      tags: [...(answer.tags ?? []), ...tags],
      content: text.trim() || undefined,
      kb_used: question.kbUsed ?? true,
      context: question.context,
    });
    setSending(false);
    if (error !== undefined) return showGlobalToast('提交失败，请稍后重试', 'error');
    setSent(true);
    onWriting(false);
    onAnswered();
  };
  const dismiss = () => {
    markFeedbackDismissed(scene);
    onDismissed();
  };

  if (isSent)
    return (
      <div className={styles.prompt} data-card={isCard || undefined} role="status">
        已收到，感谢反馈。
      </div>
    );
  return (
    <section className={styles.prompt} data-card={isCard || undefined} aria-label={question.question}>
      <p className={styles.question}>{question.question}</p>
      <GeneralPressable className={styles.close} accessibilityLabel="关闭反馈" onPress={dismiss}>
        <X size={14} aria-hidden />
      </GeneralPressable>
      {answerToExplain ? (
        <FollowUp
          chosen={answerToExplain.label}
          tags={question.followUpTags ?? []}
          placeholder={question.followUpPlaceholder ?? '哪里不对？更好的答案是什么？'}
          reason={reasons[answerToExplain.key] ?? NO_REASON}
          onChange={(reason) => {
            const all = { ...reasons, [answerToExplain.key]: reason };
            setReasons(all);
            onWriting(Object.values(all).some(({ text }) => text.trim()));
          }}
          isSending={isSending}
          onSend={() => send(answerToExplain, reasons[answerToExplain.key])}
          onBack={() => setAnswerToExplain(null)}
        />
      ) : (
        <div className={styles.chips}>
          {options.map((answer) => (
            <GeneralPressable
              key={answer.key}
              className={styles.chip}
              disabled={isSending}
              onPress={() => (followUpKeys.includes(answer.key) ? setAnswerToExplain(answer) : send(answer))}
            >
              {answer.label}
            </GeneralPressable>
          ))}
        </div>
      )}
    </section>
  );
}
