import { Check } from 'lucide-react';
import { ControlGroup } from '@/design/controls/group';
import { GeneralInput } from '@/design/controls/input';
import { GeneralPressable } from '@/design/controls/pressable';
import type { InterruptQuestion } from '@/conversation/types';
import { EMPTY_QUESTION, type QuestionDraft } from './answer-drafts';
import type { AskedQuestion } from './answer-interrupt';
import styles from './interrupt-card.module.css';
import { chooseLabel, writeCustom } from './question-draft';
import { SMALL_FIELD } from './small-field';
import { useAnswering } from './use-answering';
import { readAnswers, type QuestionAnswer } from './wording';

interface Props extends AskedQuestion {
  variant: 'default' | 'composer' | 'disabled';
  isAnswered: boolean;
}

/** Questions that are answered together, or a single one that `MessageSelections` cannot show as a plain choice. */
export function QuestionBatch({ variant, isAnswered, ...batch }: Props) {
  const { resume_value } = batch.payload;
  const questions = batch.payload.questions ?? [];
  const { draft, change, isLocked, answer } = useAnswering(batch);
  const isReadOnly = variant === 'disabled' || isAnswered;
  const givenAnswers = isAnswered ? readAnswers(resume_value?.value) : null;

  function stateOf({ id }: InterruptQuestion): QuestionDraft {
    if (!givenAnswers) return draft.questions[String(id)] ?? EMPTY_QUESTION;
    const { selected = [], custom = '' } = givenAnswers.find((one) => String(one.id) === String(id)) ?? {};
    return { selected, custom };
  }
  const updateDraft = ({ id }: InterruptQuestion, next: QuestionDraft) =>
    change({ questions: { ...draft.questions, [String(id)]: next } });
  function submit(): void {
    const answers = questions.map((question): QuestionAnswer => {
      const { selected, custom } = stateOf(question);
      return {
        id: question.id,
        selected: [...selected],
        ...(custom.trim() ? { custom: custom.trim() } : {}),
      };
    });
    answer({ type: 'ask_user_batch', option: { label: '', value: JSON.stringify({ answers }) } });
  }
  return (
    <section
      className={styles.batch}
      data-variant={variant}
      aria-label="需要你回答"
      tabIndex={-1}
      data-open-question={variant === 'composer' || undefined}
    >
      <div className={styles.questions}>
        {questions.map((question) => (
          <Question
            key={question.id}
            question={question}
            state={stateOf(question)}
            isReadOnly={isReadOnly}
            isLocked={isLocked}
            onChange={(next) => updateDraft(question, next)}
          />
        ))}
      </div>
      {isReadOnly ? (
        <p className={styles.outcome}>{isAnswered ? '回答已提交' : '当前无法作答'}</p>
      ) : (
        <GeneralPressable className={styles.submit} disabled={isLocked} onPress={submit}>
          提交回答
        </GeneralPressable>
      )}
    </section>
  );
}

interface QuestionProps {
  question: InterruptQuestion;
  state: QuestionDraft;
  isReadOnly: boolean;
  isLocked: boolean;
  onChange: (next: QuestionDraft) => void;
}

function Question({ question, state, isReadOnly, isLocked, onChange }: QuestionProps) {
  const isMulti = Boolean(question.multi_select);
  const { selected, custom } = state;
  return (
    <fieldset className={styles.question}>
      <legend>{question.question}</legend>
      <ControlGroup role={isMulti ? 'group' : 'radiogroup'} label={question.question}>
        {(question.options ?? []).map(({ label, description }) => {
          const isSelected = selected.includes(label);
          return (
            <GeneralPressable
              key={label}
              className={styles.pick}
              accessibilityRole={isMulti ? 'checkbox' : 'radio'}
              disabled={isReadOnly || isLocked}
              disabledOpecity={isReadOnly ? 1 : 0.6}
              onPress={() => onChange(chooseLabel(state, label, isMulti))}
              webDomProps={{ 'aria-checked': isSelected }}
            >
              <span className={isMulti ? styles.box : styles.radio} aria-hidden>
                {isSelected ? isMulti ? <Check size={12} strokeWidth={3} /> : <i /> : null}
              </span>
              <span className={styles.label}>
                {label}
                {description ? <small>{description}</small> : null}
              </span>
            </GeneralPressable>
          );
        })}
      </ControlGroup>
      {isReadOnly ? (
        custom && <p className={styles.custom}>{custom}</p>
      ) : (
        <GeneralInput
          value={custom}
          onChangeText={(text) => onChange(writeCustom(state, text, isMulti))}
          placeholder="输入其他内容（可选）"
          accessibilityLabel={`${question.question} 输入其他内容（可选）`}
          editable={!isLocked}
          {...SMALL_FIELD}
        />
      )}
    </fieldset>
  );
}
