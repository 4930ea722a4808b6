import { ArrowRight, type LucideIcon } from 'lucide-react';
import type { ReactNode } from 'react';
import { Button } from '@/design/controls/button';
import styles from './help-box.module.css';

interface HelpBoxProps {
  Icon: LucideIcon;
  title: string;
  /** Must be `<p>` elements. */
  children: ReactNode;
  action: string;
  onPress: () => void;
}

/** Explains a section's options and links to where they are managed. */
export const HelpBox = ({ Icon, title, children, action, onPress }: HelpBoxProps) => (
  <div className={styles.help}>
    <Icon size={20} aria-hidden />
    <div>
      <strong>{title}</strong>
      {children}
    </div>
    <Button size="small" onClick={onPress}>
      {action}
      <ArrowRight size={14} aria-hidden />
    </Button>
  </div>
);
