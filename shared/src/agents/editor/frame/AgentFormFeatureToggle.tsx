import type { ReactNode } from 'react';
import { Switch } from '@/design/controls/checkbox';
import styles from './frame.module.css';

interface Props {
  label: string;
  enabled: boolean;
  onToggle: () => void;
  readOnly?: boolean;
  /** What it costs, for example. */
  extraInfo?: ReactNode;
}

/** Switches a part of the configuration; the whole row is the switch. */
export const AgentFormFeatureToggle = ({ label, enabled, onToggle, readOnly = false, extraInfo }: Props) =>
  readOnly ? (
    <div className={styles.toggle}>
      <span>{label}</span>
      {extraInfo ? <small>{extraInfo}</small> : null}
      <b>{enabled ? '已开启' : '未开启'}</b>
    </div>
  ) : (
    <Switch
      className={styles.toggle}
      size="large"
      label={label}
      mark={extraInfo ? <small>{extraInfo}</small> : null}
      checked={enabled}
      onChange={onToggle}
    />
  );
