import { GeneralPressable } from '@/design/controls/pressable';
import { PointsCoin } from '@/design/icons-product';
import type { ChatInterrupt, InterruptOption } from '@/conversation/types';
import type { AskedQuestion } from './answer-interrupt';
import { FreeText } from './FreeText';
import styles from './interrupt-card.module.css';
import { RememberRow } from './RememberRow';
import { useAnswering } from './use-answering';
import { answerLabelOf, costOf, getQuestionText, tagLinesOf } from './wording';

const Prompt = ({ payload }: { payload: ChatInterrupt }) => {
  const text = getQuestionText(payload);
  return text ? <p className={styles.prompt}>{text}</p> : null;
};

function Options({
  payload,
  onChoose,
}: {
  payload: ChatInterrupt;
  onChoose?: (option: InterruptOption) => void;
}) {
  return (payload.options ?? []).map((option, index) => {
    const cost = costOf(payload, option);
    return (
      <GeneralPressable
        // Option labels are not unique.
        key={index}
        className={styles.option}
        disabled={!onChoose}
        disabledOpecity={1}
        onPress={() => onChoose?.(option)}
        webDomProps={{ 'data-paid': cost > 0 || undefined }}
      >
        <span className={styles.optionLabel}>
          {option.label}
          {cost ? (
            <span className={styles.price}>
              <PointsCoin size={14} />
              {cost}
            </span>
          ) : null}
        </span>
        {tagLinesOf(option).map((line) => (
          <small key={line}>{line}</small>
        ))}
      </GeneralPressable>
    );
  });
}

/** An open question that cannot be answered here: of an older answer, a colleague or a shared chat. */
export const ClosedChoice = ({ payload }: { payload: ChatInterrupt }) => (
  <div className={styles.choice}>
    <Prompt payload={payload} />
    {payload.options?.length ? (
      <div className={styles.options} data-closed>
        <Options payload={payload} />
      </div>
    ) : null}
  </div>
);

/** A question with its answer. If the user asked for other options, the rejected ones stay visible. */
export function AnsweredChoice({ payload }: { payload: ChatInterrupt }) {
  const answer = answerLabelOf(payload);
  return (
    <div className={styles.choice}>
      <Prompt payload={payload} />
      {answer ? <div className={styles.answer}>{answer}</div> : null}
      {payload.resume_value?.type === 'reject' && payload.options?.length ? (
        <div className={styles.options} data-closed>
          <Options payload={payload} />
        </div>
      ) : null}
    </div>
  );
}

/** An open question as share images show it; on the screen it is above the text box (`ComposerChoice`). */
export function OpenChoice(question: AskedQuestion) {
  const { payload } = question;
  const answering = useAnswering(question);
  const { isLocked, answer } = answering;
  return (
    <div className={styles.choice}>
      <Prompt payload={payload} />
      <div className={styles.options}>
        <Options
          payload={payload}
          {...(isLocked ? {} : { onChoose: (option) => answer({ type: 'selection', option }) })}
        />
        {payload.allow_text_input ? <FreeText {...answering} /> : null}
        {payload.allow_reject ? (
          <GeneralPressable
            className={styles.reject}
            disabled={isLocked}
            onPress={() => answer({ type: 'reject' })}
          >
            换一批
          </GeneralPressable>
        ) : null}
        {payload.allow_remember_today ? <RememberRow {...answering} label={payload.remember_label} /> : null}
      </div>
    </div>
  );
}
