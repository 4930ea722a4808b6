import { lazyPart } from '@/platform/lazy-part';
import { defineSlot } from '@/platform/slots';
import type { CustomerProspectFilterModalProps } from './filter/props';
import type {
  BatchCompanyAddToGroupModalProps,
  BatchCompanyTagAddModalProps,
  CompanyMoveToGroupModalProps,
  CompanyTagAssignmentModalProps,
  CustomerSeaGroupManageModalProps,
  CustomerTagManageModalProps,
} from './grouping/props';
import type { ProspectImportModalProps } from './import/props';
import type {
  ChatCardScopedCompanyListProps,
  CompanyCardListProps,
  SharingScopedCompanyListProps,
} from './list/props';
import type { OutreachProspectJoinModalProps } from './pool/props';
import type {
  CompanyBasicDetailProps,
  CompanyDetailScopedContentProps,
  EmailVerificationGuideModalProps,
  KeyContactCardProps,
  PhoneReportProps,
  ProspectCompanyEditFormProps,
} from './profile/props';

/**
 * What rooms of this domain and other domains show of each other, loaded when first drawn. Take it from here and no room
 * waits for another one, nor imports it in a circle.
 */

export const CompanyCardList = defineSlot<CompanyCardListProps>(
  'company list',
  lazyPart(async () => (await import('./list/CompanyCardList')).CompanyCardList),
  'fills',
);
export const ChatCardScopedCompanyList = defineSlot<ChatCardScopedCompanyListProps>(
  'companies of a chat card',
  lazyPart(async () => (await import('./list/ChatCardScopedCompanyList')).ChatCardScopedCompanyList),
  'fills',
);
export const SharingScopedCompanyList = defineSlot<SharingScopedCompanyListProps>(
  'companies of a shared chat',
  lazyPart(async () => (await import('./list/SharingScopedCompanyList')).SharingScopedCompanyList),
  'fills',
);
export const CompanyBasicDetail = defineSlot<CompanyBasicDetailProps>(
  'company profile',
  lazyPart(async () => (await import('./profile/CompanyBasicDetail')).CompanyBasicDetail),
  'fills',
);
export const CompanyDetailScopedContent = defineSlot<CompanyDetailScopedContentProps>(
  'company profile in a tab',
  lazyPart(async () => (await import('./profile/CompanyDetailScopedContent')).CompanyDetailScopedContent),
  'fills',
);
export const ProspectCompanyEditForm = defineSlot<ProspectCompanyEditFormProps>(
  'company form',
  lazyPart(async () => (await import('./edit/ProspectCompanyEditForm')).ProspectCompanyEditForm),
);
export const KeyContactCard = defineSlot<KeyContactCardProps>(
  'somebody at a company',
  lazyPart(async () => (await import('./contacts/KeyContactCard')).KeyContactCard),
);
export const EmailVerificationGuideModal = defineSlot<EmailVerificationGuideModalProps>(
  'what a verified address means',
  lazyPart(async () => (await import('./contacts/EmailVerificationGuideModal')).EmailVerificationGuideModal),
);
export const PhoneReport = defineSlot<PhoneReportProps>(
  'report on a phone',
  lazyPart(async () => (await import('./profile/PhoneReport')).PhoneReport),
  'fills',
);

export const CompanyTagAssignmentModal = defineSlot<CompanyTagAssignmentModalProps>(
  'tags of a company',
  lazyPart(
    async () => (await import('./grouping/tagging/CompanyTagAssignmentModal')).CompanyTagAssignmentModal,
  ),
);
export const BatchCompanyTagAddModal = defineSlot<BatchCompanyTagAddModalProps>(
  'tags for several companies',
  lazyPart(async () => (await import('./grouping/tagging/BatchCompanyTagAddModal')).BatchCompanyTagAddModal),
);
export const CompanyMoveToGroupModal = defineSlot<CompanyMoveToGroupModalProps>(
  'group or pool of a company',
  lazyPart(async () => (await import('./grouping/joining/CompanyMoveToGroupModal')).CompanyMoveToGroupModal),
);
export const BatchCompanyAddToGroupModal = defineSlot<BatchCompanyAddToGroupModalProps>(
  'group or pool for several companies',
  lazyPart(
    async () => (await import('./grouping/joining/BatchCompanyAddToGroupModal')).BatchCompanyAddToGroupModal,
  ),
);
export const CustomerTagManageModal = defineSlot<CustomerTagManageModalProps>(
  'all tags',
  lazyPart(async () => (await import('./grouping/manage/CustomerTagManageModal')).CustomerTagManageModal),
);
export const CustomerSeaGroupManageModal = defineSlot<CustomerSeaGroupManageModalProps>(
  'all groups',
  lazyPart(
    async () => (await import('./grouping/manage/CustomerSeaGroupManageModal')).CustomerSeaGroupManageModal,
  ),
);

export const CustomerProspectFilterModal = defineSlot<CustomerProspectFilterModalProps>(
  'filter',
  lazyPart(async () => (await import('./filter/CustomerProspectFilterModal')).CustomerProspectFilterModal),
);
export const ProspectImportModal = defineSlot<ProspectImportModalProps>(
  'import',
  lazyPart(async () => (await import('./import/ProspectImportModal')).ProspectImportModal),
);
export const OutreachProspectJoinModal = defineSlot<OutreachProspectJoinModalProps>(
  'joining a pool',
  lazyPart(async () => (await import('./pool/OutreachProspectJoinModal')).OutreachProspectJoinModal),
);
