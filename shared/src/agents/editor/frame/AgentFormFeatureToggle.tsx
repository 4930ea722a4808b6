import type { ReactNode } from 'react';
import { Switch } from '@/design/controls/checkbox';
import styles from './frame.module.css';

interface Props {
  label: string;
  enabled: boolean;
  onToggle: () => void;
  readOnly?: boolean;
  /** For example the price. */
  extraInfo?: ReactNode;
}

/** Turns a feature of the agent on or off. The whole row is clickable. */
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
