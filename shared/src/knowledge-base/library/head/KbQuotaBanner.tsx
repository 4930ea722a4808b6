import { KbIcon } from '../../kit';
import { formatSpaceUsage } from '../../kit/file-formats';
import styles from './quota.module.css';

interface KbQuotaBannerProps {
  usedBytes: number | null | undefined;
  limitBytes: number | null | undefined;
}

/** Shows the used storage. */
export function KbQuotaBanner({ usedBytes, limitBytes }: KbQuotaBannerProps) {
  const isKnown = Number.isFinite(usedBytes) && Number.isFinite(limitBytes) && Number(limitBytes) > 0;
  const [used, limit] = isKnown ? [Number(usedBytes), Number(limitBytes)] : [0, 1];
  const remaining = limit - used;
  return (
    <section className={styles['card']} aria-label="网盘空间配额" data-over={remaining < 0 || undefined}>
      <span className={styles['icon']}>
        <KbIcon name="cloud" size={22} />
      </span>
      <p>
        <strong>网盘空间</strong>
        <b>{isKnown ? `${formatSpaceUsage(used)} / ${formatSpaceUsage(limit)}` : '— / —'}</b>
      </p>
      <div>
        <p>
          <span>网盘空间包含企业档案里的文件与报告 / 附件</span>
          {isKnown ? (
            <em>
              {remaining < 0 ? `超出 ${formatSpaceUsage(-remaining)}` : `剩余 ${formatSpaceUsage(remaining)}`}
            </em>
          ) : null}
        </p>
        <i>
          <i style={{ width: `${Math.min(100, Math.max(0, (used / limit) * 100))}%` }} />
        </i>
      </div>
      <output>{isKnown ? `${Math.max(0, Math.round((used / limit) * 100))}%` : '—'}</output>
    </section>
  );
}
