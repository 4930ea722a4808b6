import { StreamMarkdownWrapper } from '@/design/markdown';
import { factValueToMarkdown, type AnalysisBlock, type CompanyAiAnalysis } from '../rules/ai-analysis';
import styles from './ai-analysis.module.css';

/** Width of the column "维度" in px. */
const AI_ANALYSIS_LIST_COL_DIM = 143;
const COLUMNS = { gridTemplateColumns: `${AI_ANALYSIS_LIST_COL_DIM}px minmax(0, 1fr)` };

/** The assistant's analysis of a company. */
export function CompanyAiAnalysisContent({ analysis }: { analysis: CompanyAiAnalysis | null }) {
  if (!analysis) return <p className={styles.empty}>暂无 AI 分析内容。</p>;
  const sections: AnalysisBlock[] =
    analysis.mode === 'blocks'
      ? analysis.blocks
      : analysis.entries.map(([title, value]) => ({ type: 'text', title, data: factValueToMarkdown(value) }));
  return (
    <div className={styles.sections}>
      {sections.map((section, index) => (
        // Titles are not unique.
        <section key={index}>
          <h4>{section.title}</h4>
          {section.type === 'text' ? (
            <StreamMarkdownWrapper content={section.data} isVerySmallScreen={false} fontSize={14} />
          ) : (
            <dl className={styles.rows} style={COLUMNS}>
              <dt>维度</dt>
              <dd>关键情报详情</dd>
              {section.data.map(({ label, value }) => [
                <dt key={`label of ${label}`}>{label}</dt>,
                <dd key={`value of ${label}`}>{value}</dd>,
              ])}
            </dl>
          )}
        </section>
      ))}
    </div>
  );
}
