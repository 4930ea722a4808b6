/*
 * Offers fixed example questions as buttons and passes the chosen one to the parent, which treats
 * it like typed text.
 */
import { KbIcon } from '../kit';
import styles from './search.module.css';

/**
 * KbSearchHits lists these too. Each text also serves as a React key, so keep them distinct.
 */
export const SEARCH_EXAMPLES = ['最小起订量', '认证', '打样周期', '目标市场'] as const;

/** Example searches, shown before the first search. */
export const SearchStart = ({ onChoose }: { onChoose: (question: string) => void }) => (
  <div className={styles['start']}>
    <p>
      <strong>输入关键词开始搜索</strong>
      覆盖当前企业的知识页面、业务档案与图片资料
    </p>
    <div className={styles['examples']}>
      {SEARCH_EXAMPLES.map((question) => (
        <button key={question} type="button" onClick={() => onChoose(question)}>
          <KbIcon name="search" size={14} color="var(--c-text-3)" />
          <span className="sw-one-line">{question}</span>
        </button>
      ))}
    </div>
  </div>
);
