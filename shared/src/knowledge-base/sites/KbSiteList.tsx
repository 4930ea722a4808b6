import tick from '@/design/controls/checkbox/checkbox.module.css';
import { classes } from '@/design/controls/style';
import type { KbSite, KbSiteProgress } from '../api/records';
import { KbBadge, KbIcon } from '../kit';
import type { KbSiteListProps } from './props';
import styles from './sites.module.css';
import { findSiteProgress, siteIdentityView, siteStatusView, siteTitle } from './status';

/** Selects some of the knowledge base's web sites. */
export function KbSiteList({ sites, taskSites, selectedIds, onToggleSelect }: KbSiteListProps) {
  if (!sites.length) return <p className={styles.hint}>还没有登记来源站点</p>;
  return (
    <ul className={styles.list} data-testid="kb-site-list-embedded">
      {sites.map((site) => (
        <li key={site.id}>
          <SiteRow
            site={site}
            progress={findSiteProgress(site, taskSites)}
            showsPrimary={sites.length > 1}
            selected={selectedIds.includes(String(site.id))}
            onToggle={() => onToggleSelect(String(site.id))}
          />
        </li>
      ))}
    </ul>
  );
}

interface SiteRowProps {
  site: KbSite;
  progress: KbSiteProgress | undefined;
  showsPrimary: boolean;
  selected: boolean;
  onToggle: () => void;
}
function SiteRow({ site, progress, showsPrimary, selected, onToggle }: SiteRowProps) {
  const title = siteTitle(site);
  const identity = siteIdentityView(site.identityVerdict);
  const { label, tone, hint } = siteStatusView(site, progress);
  return (
    <label className={styles.row}>
      <input
        type="checkbox"
        className={classes(tick.box, styles.box)}
        aria-label={`${selected ? '取消勾选' : '勾选'} ${title}`}
        data-testid={selected ? 'kb-site-check-on' : 'kb-site-check-off'}
        checked={selected}
        onChange={onToggle}
      />
      <span className={styles.tile}>
        <KbIcon name="globe" />
      </span>
      <span className={styles.text}>
        <span className={styles.name}>
          <span className="sw-one-line">{title}</span>
          {site.isPrimary && showsPrimary ? <KbBadge label="主站" tone="brand" /> : null}
          {identity ? <KbBadge {...identity} /> : null}
        </span>
        {site.url === title ? null : <small className="sw-one-line">{site.url}</small>}
        {hint ? <small>{hint}</small> : null}
      </span>
      <KbBadge label={label} tone={tone} />
    </label>
  );
}
