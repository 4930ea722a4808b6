import type { ReactNode } from 'react';
import { GeneralSideSheet } from '@/design/controls/sheet';
import styles from './kit.module.css';
import { kbLayout } from './palette';

const SLIDE_MS = 200;

interface KbDrawerProps {
  visible: boolean;
  onClose: () => void;
  children: ReactNode;
  width?: number;
  accessibilityLabel?: string;
  testID?: string;
}
export const KbDrawer = ({
  visible,
  onClose,
  children,
  width = kbLayout.drawerWidth,
  accessibilityLabel = '整理进度',
  testID,
}: KbDrawerProps) => (
  <GeneralSideSheet {...{ visible, onClose, width, accessibilityLabel }} slideMs={SLIDE_MS}>
    <div className={styles['drawer']} data-testid={testID}>
      {children}
    </div>
  </GeneralSideSheet>
);
