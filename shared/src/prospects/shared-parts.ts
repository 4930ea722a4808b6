import { sharedPart } from '@/platform/shared-part';
import type { KeyContactCardProps } from './contacts/props';
import type { ProspectCompanyEditFormProps } from './edit/props';
import type { CustomerProspectFilterModalProps } from './filter/props';
import type {
  BatchCompanyAddToGroupModalProps,
  BatchCompanyTagAddModalProps,
  CompanyMoveToGroupModalProps,
  CompanyTagAssignmentModalProps,
  CustomerSeaGroupManageModalProps,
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
  PhoneReportProps,
} from './profile/props';

/**
 * Components of this domain that are used by its other folders and by other domains. Each is loaded when it is first
 * rendered; importing them from here avoids circular imports.
 */

export const CompanyCardList = sharedPart<CompanyCardListProps>(
  async () => (await import('./list/CompanyCardList')).CompanyCardList,
  'fills',
);
export const ChatCardScopedCompanyList = sharedPart<ChatCardScopedCompanyListProps>(
  async () => (await import('./list/ChatCardScopedCompanyList')).ChatCardScopedCompanyList,
  'fills',
);
export const SharingScopedCompanyList = sharedPart<SharingScopedCompanyListProps>(
  async () => (await import('./list/SharingScopedCompanyList')).SharingScopedCompanyList,
  'fills',
);
export const CompanyBasicDetail = sharedPart<CompanyBasicDetailProps>(
  async () => (await import('./profile/CompanyBasicDetail')).CompanyBasicDetail,
  'fills',
);
export const CompanyDetailScopedContent = sharedPart<CompanyDetailScopedContentProps>(
  async () => (await import('./profile/CompanyDetailScopedContent')).CompanyDetailScopedContent,
  'fills',
);
export const ProspectCompanyEditForm = sharedPart<ProspectCompanyEditFormProps>(
  async () => (await import('./edit/ProspectCompanyEditForm')).ProspectCompanyEditForm,
);
export const KeyContactCard = sharedPart<KeyContactCardProps>(
  async () => (await import('./contacts/KeyContactCard')).KeyContactCard,
);
export const EmailVerificationGuideModal = sharedPart<{ onClose: () => void }>(
  async () => (await import('./contacts/EmailVerificationGuideModal')).EmailVerificationGuideModal,
);
export const PhoneReport = sharedPart<PhoneReportProps>(
  async () => (await import('./profile/PhoneReport')).PhoneReport,
  'fills',
);

export const CompanyTagAssignmentModal = sharedPart<CompanyTagAssignmentModalProps>(
  async () => (await import('./grouping/tagging/CompanyTagAssignmentModal')).CompanyTagAssignmentModal,
);
export const BatchCompanyTagAddModal = sharedPart<BatchCompanyTagAddModalProps>(
  async () => (await import('./grouping/tagging/BatchCompanyTagAddModal')).BatchCompanyTagAddModal,
);
export const CompanyMoveToGroupModal = sharedPart<CompanyMoveToGroupModalProps>(
  async () => (await import('./grouping/joining/CompanyMoveToGroupModal')).CompanyMoveToGroupModal,
);
export const BatchCompanyAddToGroupModal = sharedPart<BatchCompanyAddToGroupModalProps>(
  async () => (await import('./grouping/joining/BatchCompanyAddToGroupModal')).BatchCompanyAddToGroupModal,
);
export const CustomerTagManageModal = sharedPart<{ onClose: () => void }>(
  async () => (await import('./grouping/manage/CustomerTagManageModal')).CustomerTagManageModal,
);
export const CustomerSeaGroupManageModal = sharedPart<CustomerSeaGroupManageModalProps>(
  async () => (await import('./grouping/manage/CustomerSeaGroupManageModal')).CustomerSeaGroupManageModal,
);

export const CustomerProspectFilterModal = sharedPart<CustomerProspectFilterModalProps>(
  async () => (await import('./filter/CustomerProspectFilterModal')).CustomerProspectFilterModal,
);
export const ProspectImportModal = sharedPart<ProspectImportModalProps>(
  async () => (await import('./import/ProspectImportModal')).ProspectImportModal,
);
export const OutreachProspectJoinModal = sharedPart<OutreachProspectJoinModalProps>(
  async () => (await import('./pool/OutreachProspectJoinModal')).OutreachProspectJoinModal,
);
