import { KbIcon } from '../../kit';
import { formatSpaceUsage } from '../../kit/file-formats';
import styles from './quota.module.css';

interface KbQuotaBannerProps {
  usedBytes: number | null | undefined;
  limitBytes: number | null | undefined;
}

/** How much of the space is taken. */
export function KbQuotaBanner({ usedBytes, limitBytes }: KbQuotaBannerProps) {
  const isKnown = Number.isFinite(usedBytes) && Number.isFinite(limitBytes) && Number(limitBytes) > 0;
  const [taken, most] = isKnown ? [Number(usedBytes), Number(limitBytes)] : [0, 1];
  const left = most - taken;
  return (
    <section className={styles['card']} aria-label="网盘空间配额" data-over={left < 0 || undefined}>
      <span className={styles['icon']}>
        <KbIcon name="cloud" size={22} />
      </span>
      <p>
        <strong>网盘空间</strong>
        <b>{isKnown ? `${formatSpaceUsage(taken)} / ${formatSpaceUsage(most)}` : '— / —'}</b>
      </p>
      <div>
        <p>
          <span>网盘空间包含企业档案里的文件与报告 / 附件</span>
          {isKnown ? (
            <em>{left < 0 ? `超出 ${formatSpaceUsage(-left)}` : `剩余 ${formatSpaceUsage(left)}`}</em>
          ) : null}
        </p>
        <i>
          <i style={{ width: `${Math.min(100, Math.max(0, (taken / most) * 100))}%` }} />
        </i>
      </div>
      <output>{isKnown ? `${Math.max(0, Math.round((taken / most) * 100))}%` : '—'}</output>
    </section>
  );
}
