import { useOpenExternalUrl } from '@/design/controls/external-link';
import { KbIcon } from '../kit';
import { fmtMonthDayTime, monogram } from '../kit/text-formats';
import { CompanyName, type useRenameField } from './CompanyName';
import styles from './hero.module.css';
import type { KbOverviewPageProps } from './props';

/** The company's name, web site and number of finished documents. */
export function HeroCard(props: KbOverviewPageProps & { renaming: ReturnType<typeof useRenameField> }) {
  const { overview, host, displayName, readyDeliverables, renaming } = props;
  const canRename = props.onRenameDisplayName !== undefined && !props.writesDisabled;
  const open = useOpenExternalUrl();
  const address = overview?.binding?.websiteUrl ?? '';
  const builtAt = overview?.stats?.lastBuildAt;
  return (
    <section className={styles.hero}>
      <span className={styles.monogram} aria-hidden>
        {monogram(displayName)}
      </span>
      <div className={styles.company}>
        <CompanyName {...{ displayName, canRename, renaming }} />
        {host ? (
          <button
            type="button"
            role="link"
            className={styles.site}
            aria-label={`打开官网 ${host}`}
            onClick={() => open(address)}
          >
            <KbIcon name="globe" size={15} />
            <span className="sw-one-line">{host}</span>
            <KbIcon name="arrow-up-right" size={13} />
          </button>
        ) : (
          <p>还没有登记官网</p>
        )}
        {address ? <small className="sw-one-line">{address}</small> : null}
      </div>
      <div className={styles.documentCount}>
        <p className={styles.updated}>
          <i />
          {builtAt ? `最近更新 · ${fmtMonthDayTime(builtAt)}` : '还没有整理记录'}
        </p>
        <span>业务档案</span>
        <div className={styles.bar}>
          <i style={{ width: `${Math.round((readyDeliverables / 3) * 100)}%` }} />
        </div>
        <small>
          {readyDeliverables} / 3 已生成 ·{' '}
          {readyDeliverables >= 3 ? '可随时在线阅读与复制' : '完成一次整理后补齐'}
        </small>
      </div>
    </section>
  );
}
