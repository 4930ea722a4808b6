import { hasInterruptResumeValue } from '@/conversation/interrupts';
import type { AskedQuestion } from './answer-interrupt';
import { ComposerChoice } from './ComposerChoice';
import { QuestionBatch } from './QuestionBatch';
import { AnsweredChoice, ClosedChoice, OpenChoice } from './StandardChoice';
import { useQuestionNow } from './use-question-now';

export interface MessageSelectionsProps extends AskedQuestion {
  /** Above the text box, inside a message, or no longer to be answered. */
  variant?: 'default' | 'composer' | 'disabled';
}

/** A question of the assistant, or a cost to approve, with the user's answer to it. */
export function MessageSelections(props: MessageSelectionsProps) {
  const { chat_id, message_id, index, payload } = props;
  // A record that has been read again with the same content leaves alone what is being written.
  return <Card key={`${chat_id}:${message_id}:${index}:${JSON.stringify(payload)}`} {...props} />;
}

function Card({ variant = 'default', ...question }: MessageSelectionsProps) {
  const { payload } = question;
  const open = useQuestionNow(question);
  const { approval_scope } = payload;
  const questions = payload.questions ?? [];
  const isAnswered = hasInterruptResumeValue(payload);
  const [first] = questions;
  // Its options stand at the record itself then; without them there would be nothing to choose.
  const isPlainChoice =
    questions.length === 1 &&
    !first?.multi_select &&
    Boolean(first?.options?.length && payload.options?.length);
  if (approval_scope === 'ask_user_question' && questions.length && !isPlainChoice)
    return <QuestionBatch {...question} variant={variant} isAnswered={isAnswered} />;
  if (variant === 'disabled') return <ClosedChoice payload={payload} />;
  if (isAnswered) return <AnsweredChoice payload={payload} />;
  return variant === 'composer' ? <ComposerChoice {...open} /> : <OpenChoice {...open} />;
}
