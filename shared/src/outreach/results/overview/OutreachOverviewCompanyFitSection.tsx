import type { OutreachOverviewCompanyFit } from './data';
import styles from './overview.module.css';
import { OverviewEmptyText, OverviewSection } from './OverviewSection';

export function OutreachOverviewCompanyFitSection({
  fit,
}: {
  fit: OutreachOverviewCompanyFit | null | undefined;
}) {
  const summary = fit?.summary?.trim();
  const tags = fit?.tags ?? [];
  return (
    <OverviewSection title="公司适配">
      {summary ? <p className={styles.text}>{summary}</p> : null}
      {tags.length ? (
        <div className={styles.tags}>
          {tags.map(({ label, tone }, index) => (
            // Texts are not unique.
            <span key={index} className={styles.tag} data-tone={tone}>
              {label}
            </span>
          ))}
        </div>
      ) : null}
      {summary || tags.length ? null : <OverviewEmptyText text="暂无公司适配结论" />}
    </OverviewSection>
  );
}
