/*
 * Renders the narrow form of the sidebar: logo, areas and footer, all as icons. The areas and the
 * footer bring their own data and actions; the only action defined here is docking.
 */
import { ChevronRight } from 'lucide-react';
import { GeneralPressable } from '@/design/controls/pressable';
import { getLocalImageSource } from '@/platform/local-image';
import { RailEntries } from '../entries/RailEntries';
import { RailFooter } from '../footer/RailFooter';
import { mainSidebarVisibility } from '../visibility';
import styles from './frame.module.css';
import { RailItem } from './RailItem';

/**
 * Shared by the logo and the last item of the list. It uses setVisible, as the collapse button in
 * DockedPanel does, not the temporary change of the automatic rules.
 */
const dock = () => mainSidebarVisibility.setVisible(true);

/** The collapsed sidebar: one icon for each area. */
export const Rail = () => (
  <nav aria-label="主导航" className={styles.rail}>
    {/* Not focusable: keyboard users have the last item of the list. */}
    <GeneralPressable
      accessibilityLabel="展开侧边栏"
      focusable={false}
      hoverType="opacity"
      className={styles.railLogo}
      onPress={dock}
    >
      <img src={getLocalImageSource('vostrel/vostrel_220_2x.png').uri} width={32} height={32} alt="" />
    </GeneralPressable>
    <div className={styles.railList}>
      <RailEntries />
      <RailItem
        icon={<ChevronRight size={22} aria-hidden />}
        label="展开"
        tooltip="展开侧边栏"
        onPress={dock}
      />
    </div>
    <RailFooter />
  </nav>
);
