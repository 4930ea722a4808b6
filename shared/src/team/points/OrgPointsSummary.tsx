/*
 * Reads the points analytics of an organisation and shows them as a balance card beside a trend
 * chart. Until there is data or a failure, two placeholders hold the space; afterwards `Loaded`
 * renders the reading. Returning to the page runs `retry`, the reading's own way to load again.
 */
import { loadedData, useReading } from '@/core/reading';
import { ContentCard, Loaded } from '@/design/screen';
import { useOnReturn } from '@/platform/use-on-return';
import { formatUtcToLocal } from '@/platform/time';
import { formatNumber } from '../member-quota';
import { getOrganizationPointsAnalytics, type OrgPointsAnalytics } from './api';
import { OrgPointsTrendChart } from './OrgPointsTrendChart';
import styles from './points.module.css';
import { formatEstimatedAvailableDays } from './summary-texts';

/** The organisation's balance and its trend over the last months. */
export function OrgPointsSummary({ orgId }: { orgId: number }) {
  // The organisation's number is part of the key, so readings of different organisations are kept
  // apart.
  const reading = useReading(['team', 'analytics', orgId], () => getOrganizationPointsAnalytics(orgId));
  const { retry } = reading;
  useOnReturn(retry);
  // Placeholders of the final size, so that the ledger below does not move.
  if (!loadedData(reading) && !reading.failure)
    return (
      <div className={styles.summary} role="status">
        <section className={styles.waiting}>加载中...</section>
        <section className={styles.waiting}>加载中...</section>
      </div>
    );
  // Marked as failed only if there is no data at all. Since the waiting state has returned above,
  // missing data here means a failure; a failed refresh with older data still present does not set
  // the mark.
  return (
    <div className={styles.summary} data-failed={loadedData(reading) ? undefined : true}>
      <Loaded reading={reading} name="积分概览">
        {({ balance, trend }) => (
          <>
            <OrgPointsBalanceCard balance={balance} />
            <ContentCard title="近6个月积分趋势">
              <OrgPointsTrendChart months={trend.months} />
            </ContentCard>
          </>
        )}
      </Loaded>
    </div>
  );
}

/**
 * A missing expiry date appears as "--". The estimate may be missing too, which its formatter
 * turns into the same sign.
 */
const OrgPointsBalanceCard = ({ balance }: Pick<OrgPointsAnalytics, 'balance'>) => (
  <ContentCard title="积分余额">
    <div className={styles.balance}>
      <b>{formatNumber(balance.available_points)}</b>
      <p>
        套餐到期时间：
        {balance.member_expire_at ? formatUtcToLocal(balance.member_expire_at, 'yyyy-mm-dd hh:MM:ss') : '--'}
      </p>
      <dl>
        <div>
          <dt>本月消耗</dt>
          <dd>{formatNumber(balance.month_consumed_points)}</dd>
        </div>
        <div>
          <dt>预计可用</dt>
          <dd>{formatEstimatedAvailableDays(balance.estimated_available_days)}</dd>
        </div>
      </dl>
    </div>
  </ContentCard>
);
