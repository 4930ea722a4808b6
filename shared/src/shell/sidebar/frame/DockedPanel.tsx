/*
 * Builds the expanded sidebar as a column with a fixed header and footer around a scrolling
 * middle. Its width lives in the sidebar store: Column reads it, and the resize handle at its edge
 * writes it back. The header's button collapses the sidebar with setVisible, unlike the automatic
 * rules, which use setVisibleTemporarily.
 */
import { PanelLeftClose } from 'lucide-react';
import type { ReactNode } from 'react';
import { GeneralPressable } from '@/design/controls/pressable';
import { ResizeHandle } from '@/design/controls/resize-handle';
import { getLocalImageSource } from '@/platform/local-image';
import { DockedEntries } from '../entries/DockedEntries';
import { SectionContent } from '../entries/SectionContent';
import { DockedFooter } from '../footer/DockedFooter';
import { useSidebar, useSidebarStore } from '../sidebar-store';
import { mainSidebarVisibility } from '../visibility';
import styles from './frame.module.css';
import { ScrollingBody } from './ScrollingBody';
import { MAX_SIDEBAR_WIDTH, MIN_SIDEBAR_WIDTH } from './sidebar-sizes';

/** The full sidebar: areas, content of the open area, footer. */
export const DockedPanel = ({ onNewChat }: { onNewChat: (() => void) | undefined }) => (
  <Column>
    <header className={styles.header}>
      <img src={getLocalImageSource('vostrel/vostrel_220_2x.png').uri} width={32} height={32} alt="" />
      <img src={getLocalImageSource('navigation/title.png').uri} width={59} height={25} alt="澜策" />
      <GeneralPressable
        accessibilityLabel="收起侧边栏"
        className={styles.iconButton}
        onPress={() => mainSidebarVisibility.setVisible(false)}
      >
        <PanelLeftClose size={18} aria-hidden />
      </GeneralPressable>
    </header>
    <ScrollingBody>
      <DockedEntries />
      <SectionContent onNewChat={onNewChat} />
    </ScrollingBody>
    <DockedFooter />
  </Column>
);

const LIMITS = { min: MIN_SIDEBAR_WIDTH, max: MAX_SIDEBAR_WIDTH };

/** A component of its own, so that resizing re-renders nothing else. */
function Column({ children }: { children: ReactNode }) {
  // The store itself is needed only for writing in onMove; the subscription to the width is the
  // next line.
  const sidebar = useSidebarStore();
  // The children are elements made by DockedPanel, which does not read the width. When the width
  // changes they are still the same objects, so React skips them. Reading the width in DockedPanel
  // would render the whole sidebar again on each step of a drag.
  const width = useSidebar((state) => state.width);
  return (
    <nav id="sidebar-dock" aria-label="主导航" className={styles.docked} style={{ width }}>
      {children}
      <ResizeHandle
        label="调整侧边栏宽度"
        edge="right"
        className={styles.handle}
        width={width}
        limits={() => LIMITS}
        onMove={(next) => sidebar.setState({ width: next })}
      />
    </nav>
  );
}
