import type { LucideIcon } from 'lucide-react';
import type { ReactNode } from 'react';
import { Tooltip } from '@/design/controls/tooltip';
import styles from './header.module.css';

interface HeaderActionProps {
  name: string;
  /** Tooltip, if shorter than the name. */
  hint?: string;
  icon: LucideIcon;
  size?: number;
  onPress(): void;
  children?: ReactNode;
}

/** Button of the header, with a tooltip. */
export function HeaderAction({
  name,
  hint = name,
  icon: Icon,
  size = 24,
  onPress,
  children,
}: HeaderActionProps) {
  return (
    <Tooltip content={hint} placement="bottom">
      <button type="button" className={styles.action} aria-label={name} onClick={onPress}>
        <Icon size={size} strokeWidth={1.75} aria-hidden />
        {children}
      </button>
    </Tooltip>
  );
}
