/*
 * Shows its children in a side sheet that the caller opens and closes through `visible` and
 * `onClose`. The accessible name is fixed to 整理进度, so the content should be about that progress.
 */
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
  testID?: string;
}
export const KbDrawer = ({
  visible,
  onClose,
  children,
  width = kbLayout.drawerWidth,
  testID,
}: KbDrawerProps) => (
  <GeneralSideSheet {...{ visible, onClose, width }} accessibilityLabel="整理进度" slideMs={SLIDE_MS}>
    <div className={styles['drawer']} data-testid={testID}>
      {children}
    </div>
  </GeneralSideSheet>
);
