import { CustomerTagTabs } from '@/design/controls/tabs';
import { OutreachOverlayDrawerContainer } from '../../drawer/OutreachOverlayDrawerContainer';
import { PROSPECT_DRAWER } from '../../drawer/widths';
import type { OutreachProspectSidebarProps } from './props';

/** Tabs with company details and assistant chats next to the workbench. */
export function OutreachProspectSidebar(props: OutreachProspectSidebarProps) {
  const { open, onClose, tabs, activeTabKey, onActiveKeyChange, onTabsChange } = props;
  return (
    <OutreachOverlayDrawerContainer
      open={open}
      onClose={onClose}
      label="潜客与助手"
      widths={PROSPECT_DRAWER}
      containerWidth={props.containerWidth}
      overlay={props.overlay ?? false}
      inset={props.overlayInset ?? 0}
    >
      <CustomerTagTabs
        tabs={tabs}
        activeKey={activeTabKey}
        onActiveKeyChange={onActiveKeyChange}
        onTabsChange={onTabsChange}
        onClose={onClose}
        label="潜客与助手"
      />
    </OutreachOverlayDrawerContainer>
  );
}
