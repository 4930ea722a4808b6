import { Check } from 'lucide-react';
import type { ChatInterrupt } from '../../../types';
import type { InterruptCardProps } from '../slots';
import { listOf, textOf } from '../text-of';
import styles from './placeholders.module.css';

function answerOf({ resume_value, options }: ChatInterrupt): string {
  if (!resume_value?.type) return '';
  const { type, value } = resume_value;
  if (type === 'reject') return '已选择换一批';
  if (type === 'ask_user_batch') return '已提交回答';
  return listOf(options).find((option) => String(option.value) === String(value))?.label ?? textOf(value);
}

/** A question with its choices and, once given, its answer; it takes none itself. */
export function PlainInterrupt({ payload, variant }: InterruptCardProps) {
  const answer = answerOf(payload);
  const questions = listOf(payload.questions);
  const choices = listOf(payload.options).map(({ label }) => label);
  return (
    <div className={styles.question} data-variant={variant}>
      {payload.message ? <p>{payload.message}</p> : null}
      {questions.map(({ id, question }) => (
        <p key={id}>{question}</p>
      ))}
      {answer ? (
        <span className={styles.answer}>
          <Check size={14} aria-hidden />
          {answer}
        </span>
      ) : (
        <span className={styles.choices}>{choices.join(' / ')}</span>
      )}
    </div>
  );
}
