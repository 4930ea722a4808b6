import { hasInterruptResumeValue } from '@/conversation/interrupts';
import type { AskedQuestion } from './answer-interrupt';
import { ComposerChoice } from './ComposerChoice';
import { QuestionBatch } from './QuestionBatch';
import { AnsweredChoice, ClosedChoice, OpenChoice } from './StandardChoice';
import { useCurrentQuestion } from './use-current-question';

export interface MessageSelectionsProps extends AskedQuestion {
  /**
   * "composer": above the text box; "default": answered, or in a share image; "disabled": open, but this user cannot answer it, or
   * no longer.
   */
  variant?: 'default' | 'composer' | 'disabled';
}

/**
 * Shows an interrupt: a question of the assistant or a request to approve costs, with the user's answer if there is
 * one.
 */
export function MessageSelections(props: MessageSelectionsProps) {
  const { chat_id, message_id, index, payload } = props;
  // Keyed by content: reloading an unchanged message keeps the draft answer.
  return <Card key={`${chat_id}:${message_id}:${index}:${JSON.stringify(payload)}`} {...props} />;
}

function Card({ variant = 'default', ...question }: MessageSelectionsProps) {
  const { payload } = question;
  const current = useCurrentQuestion(question);
  const { approval_scope } = payload;
  const questions = payload.questions ?? [];
  const isAnswered = hasInterruptResumeValue(payload);
  const [first] = questions;
  // A single question is shown as a plain choice only if its options are also in the payload itself.
  const isPlainChoice =
    questions.length === 1 &&
    !first?.multi_select &&
    Boolean(first?.options?.length && payload.options?.length);
  if (approval_scope === 'ask_user_question' && questions.length && !isPlainChoice)
    return <QuestionBatch {...question} variant={variant} isAnswered={isAnswered} />;
  if (variant === 'disabled') return <ClosedChoice payload={payload} />;
  if (isAnswered) return <AnsweredChoice payload={payload} />;
  return variant === 'composer' ? <ComposerChoice {...current} /> : <OpenChoice {...current} />;
}
