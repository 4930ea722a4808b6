import { useEffect } from 'react';
import { defineDraft } from '@/core/auth/define-draft';
import { ControlGroup } from '@/design/controls/group';
import { GeneralTextInput } from '@/design/controls/field';
import { KbButton } from '../../../kit';
import type { EditAnswer, EditQuestion } from '../../journal/journal';
import type { QuestionRow } from '../../rows/row';
import type { EditRuntime } from '../../runtime/create-edit-runtime';
import styles from './messages.module.css';

interface Choice {
  selected: readonly string[];
  custom: string;
}
const EMPTY_CHOICE: Choice = { selected: [], custom: '' };
type Choices = Readonly<Record<string, Choice>>;
/** Stores the answers, because the user can open another page before submitting them. */
const useAnswerDraft = defineDraft<Choices>('edit_answer', (choices) =>
  Object.keys(choices).length ? choices : null,
);

interface QuestionCardProps {
  row: QuestionRow;
  readOnly: boolean;
  /** The answers are being sent. */
  isSending: boolean;
  onAnswer: EditRuntime['answer'];
}

const QUESTION_CLOSED_TEXT: Record<QuestionRow['state'], string | null> = {
  open: null,
  answered: '已回答',
  timeout: '超时没有回答，这条提问已关闭',
  cancelled: '这条提问已取消',
  stopped: '这一轮已停止',
};

/** Questions that the assistant asks together, each with its options and a text field. */
export function QuestionCard({ row, readOnly, isSending, onAnswer }: QuestionCardProps) {
  const { value: draft = {}, save, discard } = useAnswerDraft(row.callId);
  const choices: Choices = row.answers?.length
    ? Object.fromEntries(row.answers.map(({ id, selected, custom = '' }) => [id, { selected, custom }]))
    : draft;
  const isClosed = row.state !== 'open';
  useEffect(() => {
    // The draft of a question that was closed without an answer stays, so that its text can still be copied.
    if (row.state === 'answered') discard();
  }, [row.state, discard]);
  const answers = row.questions.map(({ id }): EditAnswer => {
    const { selected, custom } = choices[id] ?? EMPTY_CHOICE;
    return { id, selected: [...selected], ...(custom.trim() ? { custom: custom.trim() } : {}) };
  });
  const isComplete = answers.every(({ selected, custom }) => selected.length > 0 || custom);
  const stateText = QUESTION_CLOSED_TEXT[row.state] ?? (readOnly ? '该问题尚未回答' : null);
  return (
    <section className={styles.card} aria-label="需要你回答">
      {row.questions.map((question, index) => (
        <Question
          key={question.id}
          question={question}
          title={question.question || `问题 ${index + 1}`}
          choice={choices[question.id] ?? EMPTY_CHOICE}
          isClosed={isClosed}
          isLocked={isClosed || readOnly || isSending}
          onChange={(choice) => save({ ...choices, [question.id]: choice })}
        />
      ))}
      {isClosed || readOnly ? null : (
        <KbButton
          variant="primary"
          small
          label="提交回答"
          loading={isSending}
          loadingLabel="正在提交…"
          disabled={!isComplete}
          onPress={() => void onAnswer(row.callId, answers)}
        />
      )}
      {stateText ? <p className={styles.outcome}>{stateText}</p> : null}
    </section>
  );
}

interface QuestionProps {
  question: EditQuestion;
  title: string;
  choice: Choice;
  /** The question can no longer be answered. */
  isClosed: boolean;
  isLocked: boolean;
  onChange: (choice: Choice) => void;
}
function Question({ question, title, choice, isClosed, isLocked, onChange }: QuestionProps) {
  const { options, multiSelect } = question;
  const { selected } = choice;
  const toggleOption = (label: string) => {
    if (!multiSelect) return onChange({ ...choice, selected: [label] });
    const others = selected.filter((selectedLabel) => selectedLabel !== label);
    onChange({ ...choice, selected: others.length < selected.length ? others : [...selected, label] });
  };
  return (
    <div className={styles.question}>
      <h3>{title}</h3>
      {options.length ? (
        <ControlGroup role={multiSelect ? 'group' : 'radiogroup'} label={title}>
          {options.map(({ label, description }) => {
            const isChosen = selected.includes(label);
            return (
              <button
                key={label}
                type="button"
                {...(multiSelect
                  ? { 'aria-pressed': isChosen }
                  : { role: 'radio', 'aria-checked': isChosen })}
                data-chosen={isChosen || undefined}
                disabled={isLocked}
                onClick={() => toggleOption(label)}
              >
                {label}
                {description ? <small>{description}</small> : null}
              </button>
            );
          })}
        </ControlGroup>
      ) : null}
      <small>其他</small>
      <GeneralTextInput
        value={choice.custom}
        onChangeText={(custom) => onChange({ ...choice, custom })}
        editable={!isLocked}
        style={{ opacity: isClosed ? 0.55 : 1 }}
        placeholder="也可以直接写你的要求"
        accessibilityLabel={`其他：${title}`}
      />
    </div>
  );
}
