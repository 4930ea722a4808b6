import { lazyPart } from '@/platform/lazy-part';
import { defineSlot } from '@/platform/slots';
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
 * What rooms of this domain and other domains show of each other, loaded when first drawn. Take it from here and no room
 * waits for another one, nor imports it in a circle.
 */

export const OutreachAvatarPickerModal = defineSlot<OutreachAvatarPickerModalProps>(
  'pictures of assistants',
  lazyPart(async () => (await import('./accounts/OutreachAvatarPickerModal')).OutreachAvatarPickerModal),
);
export const OutreachAgentCardMenu = defineSlot<OutreachAgentCardMenuProps>(
  'menu of an assistant',
  lazyPart(async () => (await import('./navigation/OutreachAgentCardMenu')).OutreachAgentCardMenu),
);
export const OutreachAssistantStatusPill = defineSlot<OutreachAssistantStatusPillProps>(
  'state of an assistant',
  lazyPart(
    async () => (await import('./navigation/OutreachAssistantStatusPill')).OutreachAssistantStatusPill,
  ),
);
export const OutreachAgentStatusControl = defineSlot<OutreachAgentStatusControlProps>(
  'switch of an assistant',
  lazyPart(async () => (await import('./navigation/OutreachAgentStatusControl')).OutreachAgentStatusControl),
);
export const OutreachConfigSidebar = defineSlot<OutreachConfigSidebarProps>(
  'settings of an assistant',
  lazyPart(async () => (await import('./config/OutreachConfigSidebar')).OutreachConfigSidebar),
  'fills',
);
export const OutreachCoreFieldsV2 = defineSlot<OutreachCoreFieldsV2Props>(
  'core fields of an assistant',
  lazyPart(async () => (await import('./config/OutreachCoreFieldsV2')).OutreachCoreFieldsV2),
);
export const OutreachMoreConfigAccordion = defineSlot<OutreachMoreConfigAccordionProps>(
  'further settings of an assistant',
  lazyPart(async () => (await import('./config/OutreachMoreConfigAccordion')).OutreachMoreConfigAccordion),
);
export const OutreachChannelsAccountsSection = defineSlot<OutreachChannelsAccountsSectionProps>(
  'channels and accounts',
  lazyPart(
    async () =>
      (await import('./config/sections/OutreachChannelsAccountsSection')).OutreachChannelsAccountsSection,
  ),
);
export const OutreachProspectListSection = defineSlot<OutreachProspectListSectionProps>(
  'source of prospects',
  lazyPart(
    async () => (await import('./config/sections/OutreachProspectListSection')).OutreachProspectListSection,
  ),
);
export const OutreachTargetingSection = defineSlot<OutreachTargetingSectionProps>(
  'targeting',
  lazyPart(async () => (await import('./config/sections/OutreachTargetingSection')).OutreachTargetingSection),
);
export const OutreachExecutionSection = defineSlot<OutreachExecutionSectionProps>(
  'execution and notices',
  lazyPart(async () => (await import('./config/sections/OutreachExecutionSection')).OutreachExecutionSection),
);
export const OutreachContentTemplateSection = defineSlot<OutreachContentTemplateSectionProps>(
  'content of mails',
  lazyPart(
    async () =>
      (await import('./config/content/OutreachContentTemplateSection')).OutreachContentTemplateSection,
  ),
);
export const OutreachKbPreviewModal = defineSlot<OutreachKbPreviewModalProps>(
  'draft from the knowledge base',
  lazyPart(async () => (await import('./config/kb-draft/OutreachKbPreviewModal')).OutreachKbPreviewModal),
);
export const OutreachKbOptimizeOverlay = defineSlot<OutreachKbOptimizeOverlayProps>(
  'waiting for a draft',
  lazyPart(
    async () => (await import('./config/kb-draft/OutreachKbOptimizeOverlay')).OutreachKbOptimizeOverlay,
  ),
);
export const ImapAccountsSection = defineSlot(
  'mailboxes',
  lazyPart(async () => (await import('./accounts/ImapAccountsSection')).ImapAccountsSection),
);

/** Tabs of the workbench. Each begins anew when it is entered. */
export const OutreachEmailRecordsPanel = defineSlot<OutreachEmailRecordsPanelProps>(
  'sent mails',
  lazyPart(
    async () => (await import('./results/records/OutreachEmailRecordsPanel')).OutreachEmailRecordsPanel,
  ),
  'fills',
);
export const OutreachDashboardV2View = defineSlot<OutreachDashboardV2ViewProps>(
  'figures of outreach',
  lazyPart(async () => (await import('./results/dashboard/OutreachDashboardV2View')).OutreachDashboardV2View),
  'fills',
);
/** What stands beside the workbench, and a company in it. */
export const OutreachProspectSidebar = defineSlot<OutreachProspectSidebarProps>(
  'drawer beside the workbench',
  lazyPart(async () => (await import('./workbench/shell/OutreachProspectSidebar')).OutreachProspectSidebar),
);
export const OutreachProspectOverview = defineSlot<OutreachProspectOverviewProps>(
  'overview of a company',
  lazyPart(
    async () => (await import('./results/overview/OutreachProspectOverview')).OutreachProspectOverview,
  ),
  'fills',
);
