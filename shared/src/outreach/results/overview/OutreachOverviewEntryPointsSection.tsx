import type { OutreachOverviewEntryPoint } from './data';
import styles from './overview.module.css';
import { OverviewEmptyText, OverviewSection, ReviseButton, type ReviseProps } from './OverviewSection';

export const OutreachOverviewEntryPointsSection = ({
  points,
  ...revise
}: ReviseProps & { points: readonly OutreachOverviewEntryPoint[] }) => (
  <OverviewSection title="切入点" action={<ReviseButton {...revise} />}>
    {points.length ? null : <OverviewEmptyText text="暂无切入点" />}
    {points.map(({ index, headline, primary, when, body }) => (
      <article key={index} className={styles.point} data-primary={primary || undefined}>
        <h4>
          <span>切入点{index}</span>
          {headline}
          {primary ? <em>主切入</em> : null}
          {when?.trim() ? <em>{when.trim()}</em> : null}
        </h4>
        {body ? <p className={styles.text}>{body}</p> : null}
      </article>
    ))}
  </OverviewSection>
);
