import type { CSSProperties } from 'react';
import { formatCount } from '@/platform/format-count';
import type {
  OutreachDashboardAction,
  OutreachDashboardDrill,
  OutreachDashboardKpi,
} from '../../model/dashboard';
import styles from './cards.module.css';
import { deltaTone, formatDashboardV2Delta, formatPercent } from './format';

type DrillHandler = (drill: OutreachDashboardDrill | undefined) => void;
const buildColumnStyle = (columns: number): CSSProperties & Record<`--${string}`, number> => ({
  '--columns': columns,
});

function KpiCard({
  kpi,
  showsDelta,
  onPress,
}: {
  kpi: OutreachDashboardKpi;
  showsDelta: boolean;
  onPress: () => void;
}) {
  const { label, value, previous, delta_kind, unit, subtitle } = kpi;
  const delta = formatDashboardV2Delta(delta_kind, value, previous ?? 0);
  return (
    <button type="button" className={styles.card} onClick={onPress}>
      <span>{label}</span>
      <b>
        {delta_kind === 'rate' ? formatPercent(value) : formatCount(value)}
        {unit ? <small>{unit}</small> : null}
      </b>
      {showsDelta ? (
        <span className={styles.delta}>
          较上期 <em data-tone={deltaTone(delta)}>{delta}</em>
        </span>
      ) : null}
      <span className={styles.foot}>
        <span>{subtitle}</span>
        <i>查看明细 →</i>
      </span>
    </button>
  );
}

interface KpiCardsProps {
  kpis: readonly OutreachDashboardKpi[];
  /** Shows the change since the previous period; "all time" has none. */
  showsDelta: boolean;
  columns: number;
  onDrill: DrillHandler;
}
export const KpiCards = ({ kpis, showsDelta, columns, onDrill }: KpiCardsProps) => (
  <div className={styles.cards} style={buildColumnStyle(columns)}>
    {kpis.map((kpi) => (
      <KpiCard key={kpi.key} kpi={kpi} showsDelta={showsDelta} onPress={() => onDrill(kpi.drill)} />
    ))}
  </div>
);

function ActionCard({ action, onPress }: { action: OutreachDashboardAction; onPress: () => void }) {
  const { key, label, count, unit, preview, cta } = action;
  return (
    <button
      type="button"
      className={styles.card}
      data-action={key}
      data-waiting={count > 0 || undefined}
      onClick={onPress}
    >
      <span>{label}</span>
      <b>
        {formatCount(count)}
        <small>{unit}</small>
      </b>
      <span className={styles.preview}>{preview}</span>
      <span className={styles.foot}>
        <i>{cta} →</i>
      </span>
    </button>
  );
}

interface ActionCardsProps {
  actions: readonly OutreachDashboardAction[];
  columns: number;
  onDrill: DrillHandler;
}
/** Tasks that need the user. */
export const ActionCards = ({ actions, columns, onDrill }: ActionCardsProps) => (
  <div className={styles.cards} style={buildColumnStyle(columns)}>
    {actions.map((action) => (
      <ActionCard key={action.key} action={action} onPress={() => onDrill(action.drill)} />
    ))}
  </div>
);
