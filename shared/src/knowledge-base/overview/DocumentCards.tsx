import { KbIcon } from '../kit';
import { fmtMonthDay } from '../kit/text-formats';
import { DELIVERABLE_META, findDeliverable } from '../view/entries';
import styles from './cards.module.css';
import type { KbOverviewPageProps } from './props';

type Props = Pick<KbOverviewPageProps, 'overview' | 'running' | 'onOpenDeliverable' | 'onSupplement'>;

/** The business documents with their state: finished, in progress or missing. */
export const DocumentCards = ({ overview, running, onOpenDeliverable, onSupplement }: Props) => (
  <div className={styles.documents}>
    {DELIVERABLE_META.map(({ kind, slug, label, icon, summary }) => {
      const deliverable = findDeliverable(overview?.deliverables, kind);
      const content = (text: string, meta: string) => (
        <>
          <KbIcon name={icon} size={22} />
          <strong>{label}</strong>
          <span>{text}</span>
          <small>
            <span>{meta}</span>
            <KbIcon name="arrow-right" size={15} />
          </small>
        </>
      );
      if (!deliverable && running)
        return (
          <div key={kind} className={styles.document} data-missing>
            {content('正在根据已发布的知识页面生成。', '生成中…')}
          </div>
        );
      const meta = deliverable
        ? `已生成 · 更新于 ${fmtMonthDay(deliverable.updatedAt)}`
        : '未生成 · 完成一次建立企业档案后生成';
      return (
        <button
          key={kind}
          type="button"
          className={styles.document}
          data-missing={deliverable ? undefined : true}
          aria-label={label}
          onClick={() => (deliverable ? onOpenDeliverable(slug) : onSupplement())}
        >
          {content(summary, meta)}
        </button>
      );
    })}
  </div>
);
