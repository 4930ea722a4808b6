import { ChevronDown } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { Spinner } from '@/design/controls/loading';
import { GeneralPressable } from '@/design/controls/pressable';
import { PointsCoin } from '@/design/icons-product';
import type { AskedQuestion } from './answer-interrupt';
import { FreeText } from './FreeText';
import styles from './interrupt-card.module.css';
import { RememberRow } from './RememberRow';
import { useAnswering } from './use-answering';
import { costOf, getQuestionText } from './wording';

const Cost = ({ points }: { points: number }) => (
  <span className={styles.cost}>
    <PointsCoin size={14} />
    {points}
  </span>
);

/** Ignores presses on a paid option right after the question appears: they were aimed at what was there before. */
const MIN_VISIBLE_MS = 400;

/** Shows the open question above the text box. */
export function ComposerChoice(question: AskedQuestion) {
  const { payload } = question;
  const answering = useAnswering(question);
  const { isLocked, answer } = answering;
  const [isCollapsed, setIsCollapsed] = useState(false);
  const [chosen, setChosen] = useState<number | null>(null);
  const shownAt = useRef(Infinity);
  useEffect(() => {
    shownAt.current = performance.now();
  }, []);
  return (
    <section className={styles.panel} aria-label="需要你确认" tabIndex={-1} data-open-question>
      <header className={styles.header}>
        <p data-collapsed={isCollapsed || undefined}>{getQuestionText(payload)}</p>
        <GeneralPressable
          className={styles.toggle}
          accessibilityLabel={isCollapsed ? '展开确认' : '收起确认'}
          onPress={() => setIsCollapsed(!isCollapsed)}
          webDomProps={{ 'aria-expanded': !isCollapsed }}
        >
          {isCollapsed ? '展开' : '收起'}
          <ChevronDown size={14} aria-hidden />
        </GeneralPressable>
      </header>
      {isCollapsed ? null : (
        <div className={styles.body}>
          {(payload.options ?? []).map((option, index) => (
            <GeneralPressable
              // Option labels are not unique.
              key={index}
              className={styles.row}
              disabled={isLocked}
              disabledOpecity={chosen === index ? 1 : 0.5}
              onPress={() => {
                const isPaid = Number(option.credit) > 0;
                if (isPaid && performance.now() - shownAt.current < MIN_VISIBLE_MS) return;
                setChosen(index);
                answer({ type: 'selection', option });
              }}
            >
              {isLocked && chosen === index ? <Spinner size={16} /> : null}
              <span className={styles.label}>{option.label}</span>
              {/* Costs are upper limits: "0 ~ 10". */}
              <span className={styles.costs}>
                <Cost points={0} />
                {costOf(payload, option) ? (
                  <>
                    ~
                    <Cost points={costOf(payload, option)} />
                  </>
                ) : null}
              </span>
            </GeneralPressable>
          ))}
          {payload.approval_scope === 'ask_user_question' && payload.allow_text_input ? (
            <FreeText {...answering} />
          ) : null}
          {payload.allow_remember_today ? (
            <RememberRow {...answering} label={payload.remember_label} />
          ) : null}
        </div>
      )}
    </section>
  );
}
