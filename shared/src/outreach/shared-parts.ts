import { sharedPart } from '@/platform/shared-part';
import type { OutreachAvatarPickerModalProps } from './accounts/props';
import type { OutreachContentTemplateSectionProps } from './config/content/props';
import type { OutreachKbOptimizeOverlayProps, OutreachKbPreviewModalProps } from './config/kb-draft/props';
import type {
  OutreachConfigSidebarProps,
  OutreachCoreFieldsV2Props,
  OutreachMoreConfigAccordionProps,
} from './config/props';
import type {
  OutreachChannelsAccountsSectionProps,
  OutreachExecutionSectionProps,
  OutreachProspectListSectionProps,
  OutreachTargetingSectionProps,
} from './config/sections/props';
import type {
  OutreachAgentCardMenuProps,
  OutreachAgentStatusControlProps,
  OutreachAssistantStatusPillProps,
} from './navigation/props';
import type {
  OutreachDashboardV2ViewProps,
  OutreachEmailRecordsPanelProps,
  OutreachProspectOverviewProps,
  OutreachProspectSidebarProps,
} from './workbench/shell/props';

/**
 * Components that other folders and domains use, loaded at first render. Import them from here to avoid import
 * cycles and larger initial chunks.
 */

export const OutreachAvatarPickerModal = sharedPart<OutreachAvatarPickerModalProps>(
  async () => (await import('./accounts/OutreachAvatarPickerModal')).OutreachAvatarPickerModal,
);
export const OutreachAgentCardMenu = sharedPart<OutreachAgentCardMenuProps>(
  async () => (await import('./navigation/OutreachAgentCardMenu')).OutreachAgentCardMenu,
);
export const OutreachAssistantStatusPill = sharedPart<OutreachAssistantStatusPillProps>(
  async () => (await import('./navigation/OutreachAssistantStatusPill')).OutreachAssistantStatusPill,
);
export const OutreachAgentStatusControl = sharedPart<OutreachAgentStatusControlProps>(
  async () => (await import('./navigation/OutreachAgentStatusControl')).OutreachAgentStatusControl,
);
export const OutreachConfigSidebar = sharedPart<OutreachConfigSidebarProps>(
  async () => (await import('./config/OutreachConfigSidebar')).OutreachConfigSidebar,
  'fills',
);
export const OutreachCoreFieldsV2 = sharedPart<OutreachCoreFieldsV2Props>(
  async () => (await import('./config/OutreachCoreFieldsV2')).OutreachCoreFieldsV2,
);
export const OutreachMoreConfigAccordion = sharedPart<OutreachMoreConfigAccordionProps>(
  async () => (await import('./config/OutreachMoreConfigAccordion')).OutreachMoreConfigAccordion,
);
export const OutreachChannelsAccountsSection = sharedPart<OutreachChannelsAccountsSectionProps>(
  async () =>
    (await import('./config/sections/OutreachChannelsAccountsSection')).OutreachChannelsAccountsSection,
);
export const OutreachProspectListSection = sharedPart<OutreachProspectListSectionProps>(
  async () => (await import('./config/sections/OutreachProspectListSection')).OutreachProspectListSection,
);
export const OutreachTargetingSection = sharedPart<OutreachTargetingSectionProps>(
  async () => (await import('./config/sections/OutreachTargetingSection')).OutreachTargetingSection,
);
export const OutreachExecutionSection = sharedPart<OutreachExecutionSectionProps>(
  async () => (await import('./config/sections/OutreachExecutionSection')).OutreachExecutionSection,
);
export const OutreachContentTemplateSection = sharedPart<OutreachContentTemplateSectionProps>(
  async () =>
    (await import('./config/content/OutreachContentTemplateSection')).OutreachContentTemplateSection,
);
export const OutreachKbPreviewModal = sharedPart<OutreachKbPreviewModalProps>(
  async () => (await import('./config/kb-draft/OutreachKbPreviewModal')).OutreachKbPreviewModal,
);
export const OutreachKbOptimizeOverlay = sharedPart<OutreachKbOptimizeOverlayProps>(
  async () => (await import('./config/kb-draft/OutreachKbOptimizeOverlay')).OutreachKbOptimizeOverlay,
);
export const ImapAccountsSection = sharedPart(
  async () => (await import('./accounts/ImapAccountsSection')).ImapAccountsSection,
);

/** Tabs of the workbench. Each is mounted again when the user opens it. */
export const OutreachEmailRecordsPanel = sharedPart<OutreachEmailRecordsPanelProps>(
  async () => (await import('./results/records/OutreachEmailRecordsPanel')).OutreachEmailRecordsPanel,
  'fills',
);
export const OutreachDashboardV2View = sharedPart<OutreachDashboardV2ViewProps>(
  async () => (await import('./results/dashboard/OutreachDashboardV2View')).OutreachDashboardV2View,
  'fills',
);
/** The drawer beside the workbench, and its content for one company. */
export const OutreachProspectSidebar = sharedPart<OutreachProspectSidebarProps>(
  async () => (await import('./workbench/shell/OutreachProspectSidebar')).OutreachProspectSidebar,
);
export const OutreachProspectOverview = sharedPart<OutreachProspectOverviewProps>(
  async () => (await import('./results/overview/OutreachProspectOverview')).OutreachProspectOverview,
  'fills',
);
