import { ChevronRight } from 'lucide-react';
import styles from './guide.module.css';

const REPORT_SECTIONS = [
  ['01', '企业概况', '成立时间、总部、员工规模、股东与关联公司'],
  ['02', '业务方向', '主营类目、渠道结构、自有品牌占比'],
  ['03', '采购线索', '近 12 个月的扩品类、招聘、进口记录'],
  ['04', '风险信息', '交期投诉、诉讼、经营异常'],
  ['05', '数据来源', '官网、社媒、工商登记、公开贸易数据'],
] as const;
const REPORT_GUIDE_NOTE = '生成后可以一键加入潜客，也可以直接用报告里的采购线索写开发信。';
const TITLE = '报告里会有什么';

/** Describes the content of a report. */
export const ReportGuide = ({ hasTitle = false }: { hasTitle?: boolean }) => (
  <section className={styles.guide} aria-label={TITLE}>
    {hasTitle ? <h2>{TITLE}</h2> : null}
    <dl>
      {REPORT_SECTIONS.map(([number, title, description]) => (
        <div key={number}>
          <i aria-hidden>{number}</i>
          <dt>{title}</dt>
          <dd>{description}</dd>
        </div>
      ))}
    </dl>
    <p>{REPORT_GUIDE_NOTE}</p>
  </section>
);

interface GuideToggleProps {
  /** Whether the page has loaded. Until then the toggle is invisible but takes up its space, so the layout does not shift. */
  isReady: boolean;
  isOpen: boolean;
  onToggle: () => void;
}

export const GuideToggle = ({ isReady, isOpen, onToggle }: GuideToggleProps) => (
  <>
    <button
      type="button"
      className={styles.toggle}
      data-waiting={!isReady || undefined}
      aria-label={isOpen ? '收起报告内容说明' : TITLE}
      aria-expanded={isOpen}
      onClick={onToggle}
    >
      {TITLE}
      <ChevronRight size={14} aria-hidden />
    </button>
    {isOpen ? <ReportGuide /> : null}
  </>
);
