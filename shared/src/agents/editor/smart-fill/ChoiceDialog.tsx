import type { ReactNode } from 'react';
import { GeneralModal } from '@/design/controls/modal';
import { Button } from '@/design/controls/button';
import styles from './smart-fill.module.css';

interface Props {
  visible: boolean;
  title: string;
  main: { label: string; run: () => void };
  other: { label: string; run: () => void };
  /** The label of an additional cancel button. */
  cancel?: string;
  onClose: () => void;
  children: ReactNode;
}

/** A dialog with two choices about a smart fill. */
export const ChoiceDialog = ({ visible, title, main, other, cancel, onClose, children }: Props) => (
  <GeneralModal
    visible={visible}
    onClose={onClose}
    accessibilityLabel={title}
    glass
    width={400}
    maxWidth="92%"
    contentPadding={0}
    showButton={false}
    formContent={
      <div className={styles.choice}>
        <h2>{title}</h2>
        {children}
        <Button className={styles.gradient} onClick={main.run}>
          {main.label}
        </Button>
        <Button onClick={other.run}>{other.label}</Button>
        {cancel ? (
          <Button tone="quiet" onClick={onClose}>
            {cancel}
          </Button>
        ) : null}
      </div>
    }
  />
);
