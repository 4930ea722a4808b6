import { KbStepper } from '../build/KbStepper';
import { buildBannerInfo, buildStepper } from '../build/progress';
import { KbBadge, KbButton, KbCard, KbIcon } from '../kit';
import styles from './banner.module.css';
import type { KbOverviewPageProps } from './props';
import { Spinning } from './Spinning';

type Props = Pick<KbOverviewPageProps, 'task' | 'refreshing' | 'onRefresh' | 'onOpenProgress'>;

/** Shows the running build and its progress. */
export function BuildBanner({ task, refreshing, onRefresh, onOpenProgress }: Props) {
  const { title, badge, subtitle } = buildBannerInfo(task, Number(task?.collected) || 0);
  return (
    <KbCard padded>
      <div className={styles.banner}>
        <span className={styles.tile} data-tone="warning">
          <Spinning>
            <KbIcon name="refresh" size={22} />
          </Spinning>
        </span>
        <div className={styles.bannerText} role="status">
          <h2>
            {title}
            <KbBadge label={badge} tone="brand" dot />
          </h2>
          <p>{subtitle}</p>
        </div>
        <div className={styles.bannerActions}>
          <KbButton
            label="重新检查"
            variant="ghost"
            small
            loading={refreshing ?? false}
            loadingLabel="检查中…"
            onPress={onRefresh}
          />
          <KbButton label="查看进度" small onPress={onOpenProgress} />
        </div>
      </div>
      <KbStepper steps={buildStepper(task)} />
    </KbCard>
  );
}
