import { ArrowRight, Mail, ThumbsUp } from 'lucide-react';
import { Fragment } from 'react';
import { OUTREACH_RECOMMENDED_EMAIL_FLOW } from '../../model/email-sequence';
import type { OutreachEmailStep } from '../../model/email-step';
import styles from './content.module.css';

/** Recommends a sequence of several mails and shows the goal of each. */
export const RecommendedFlow = ({ steps }: { steps: readonly OutreachEmailStep[] }) => (
  <div className={styles.advice}>
    <div>
      <h4>
        <ThumbsUp size={16} aria-hidden />
        推荐配置
      </h4>
      <div className={styles.flow}>
        {OUTREACH_RECOMMENDED_EMAIL_FLOW.map(({ title, goal }, index) => (
          <Fragment key={title}>
            {index > 0 ? <ArrowRight size={14} aria-hidden /> : null}
            <p>
              <strong>{steps[index]?.title || title}</strong>
              <span>{steps[index]?.goal || goal}</span>
            </p>
          </Fragment>
        ))}
      </div>
    </div>
    <div>
      <h4>
        <Mail size={16} aria-hidden />
        为什么建议多封信？
      </h4>
      <p className={styles.reason}>
        新客户开发不建议只发 1 封 —— 客户可能没看到、当时没空，或还需更多理由才会回复。配置 3 封
        <b>不同主题</b>的邮件，小助手会<b>根据沟通进展选择</b>生成适合的内容跟进。
      </p>
    </div>
  </div>
);
