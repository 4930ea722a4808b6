import { KbIcon, type KbIconName } from '../kit';
import { fmtCount, numOf } from '../kit/text-formats';
import { KNOWLEDGE_BASE_ENTRY_META, KNOWLEDGE_BASE_OVERVIEW_ENTRY_KEYS } from '../view/entries';
import { knowledgeBasePageCount } from '../view/groups';
import styles from './cards.module.css';
import type { KbOverviewPageProps } from './props';

type Props = Pick<KbOverviewPageProps, 'overview' | 'task' | 'running' | 'readyDeliverables' | 'onNavigate'>;
interface Card {
  value: string;
  suffix?: string;
  note: string;
}
type Cards = Record<(typeof KNOWLEDGE_BASE_OVERVIEW_ENTRY_KEYS)[number], Card>;

function buildingCards(stage: string, pages: number, snippets: number): Cards {
  const isEarly = stage === 'created' || stage === 'collect';
  const isWriting = stage === 'synthesize';
  const isPending = isEarly || stage === 'publish';
  return {
    wiki: {
      value: pages > 0 ? fmtCount(pages) : isEarly ? '待整理' : '整理中',
      note: pages > 0 ? '已发布，可浏览' : '页面正在整理',
    },
    deliverables: {
      value: isWriting ? '生成中' : '待生成',
      note: isWriting ? '完成后可在线阅读与复制' : '知识页面发布后生成',
    },
    search: {
      value: snippets > 0 ? fmtCount(snippets) : isPending ? '待生成' : '整理中',
      note: snippets > 0 ? '用于搜索与引用' : '页面发布后生成',
    },
  };
}
const idleCards = (pages: number, ready: number, snippets: number): Cards => ({
  wiki: { value: fmtCount(pages), note: '已整理为可浏览的页面' },
  deliverables: { value: String(ready), suffix: '/3', note: '画像、客户与触达策略' },
  search: { value: fmtCount(snippets), note: '用于搜索与引用' },
});

/** Cards that open pages, documents and search, with their totals. */
export function EntryCards({ overview, task, running, readyDeliverables, onNavigate }: Props) {
  const pages = knowledgeBasePageCount(overview?.nav);
  const snippets = numOf(overview?.stats?.chunks);
  const cards = running
    ? buildingCards(task?.stage ?? 'created', pages, snippets)
    : idleCards(pages, readyDeliverables, snippets);
  return (
    <div className={styles.entries}>
      {KNOWLEDGE_BASE_OVERVIEW_ENTRY_KEYS.map((key) => {
        const { label, icon } = KNOWLEDGE_BASE_ENTRY_META[key];
        const { value, suffix, note } = cards[key];
        return (
          <button key={key} type="button" className={styles.entry} onClick={() => onNavigate(key)}>
            <span className={styles.entryIcon}>
              <KbIcon name={icon as KbIconName} />
            </span>
            <span className={styles.entryText}>
              <span>{label}</span>
              <strong>
                {value}
                {suffix ? <small>{suffix}</small> : null}
              </strong>
              <small>{note}</small>
            </span>
          </button>
        );
      })}
    </div>
  );
}
