import { ChartNoAxesColumn, IdCard, Radar, type LucideIcon } from 'lucide-react';
import type { ComponentType } from 'react';
import { ControlGroup } from '@/design/controls/group';
import { SparkleGradient } from '@/design/icons';
import styles from './prospect.module.css';

const TABS = [
  { key: 'overview', label: '触达概览', Icon: ChartNoAxesColumn },
  { key: 'basic', label: '基本信息', Icon: IdCard },
  { key: 'analysis', label: 'AI 分析', Icon: Radar },
  { key: 'revise', label: 'AI 调整', Icon: SparkleGradient },
] as const satisfies { key: string; label: string; Icon: LucideIcon | ComponentType<{ size: number }> }[];
export type ProspectTabKey = (typeof TABS)[number]['key'];

/** Another user's plan cannot be revised. */
const availableTabs = (readOnly: boolean) => TABS.filter(({ key }) => !(readOnly && key === 'revise'));

export const resolveInitialTab = (requested: string | undefined, readOnly: boolean): ProspectTabKey =>
  availableTabs(readOnly).find(({ key }) => key === requested)?.key ?? 'overview';

interface OutreachProspectTabBarProps {
  activeKey: ProspectTabKey;
  onActiveKeyChange: (key: ProspectTabKey) => void;
  readOnly: boolean;
}
export const OutreachProspectTabBar = ({
  activeKey,
  onActiveKeyChange,
  readOnly,
}: OutreachProspectTabBarProps) => (
  <ControlGroup role="tablist" label="潜客详情" className={styles.tabs}>
    {availableTabs(readOnly).map(({ key, label, Icon }) => (
      <button
        key={key}
        type="button"
        role="tab"
        aria-selected={key === activeKey}
        onClick={() => onActiveKeyChange(key)}
      >
        <Icon size={15} />
        {label}
      </button>
    ))}
  </ControlGroup>
);
