import { ChevronLeft, X } from 'lucide-react';
import { useState } from 'react';
import { GeneralPressable } from '@/design/controls/pressable';
import { useOverlay } from '@/design/overlay';
import type { ProspectCompany } from '@/prospects/data/company';
import { CompanyDetailScopedContent } from '@/prospects/shared-parts';
import { ReportPreviewMobileSheet } from '@/reports/panel/ReportPreviewMobileSheet';
import { SharedCompanyList } from '../../cards/panel/SharedCompanyList';
import styles from './case-preview.module.css';

interface CasePreviewProspectsSheetProps {
  onClose: () => void;
  companies: readonly ProspectCompany[];
  chatId: number;
  /** Null shows the list. */
  initialCompany: ProspectCompany | null;
}

const nameOf = ({ display_name, domain }: ProspectCompany): string =>
  display_name?.trim() || domain?.trim() || '潜客详情';

/** Bottom sheet on phones with the companies of an example, or one of them. */
export function CasePreviewProspectsSheet(props: CasePreviewProspectsSheetProps) {
  const { onClose, companies, chatId, initialCompany } = props;
  const [company, setCompany] = useState(initialCompany);
  const toList = () => setCompany(null);
  useOverlay({ open: company !== null && company !== initialCompany, kind: 'dialog', onEscape: toList });
  const title = company ? nameOf(company) : '潜客列表';
  return (
    <ReportPreviewMobileSheet visible label={title} onClose={onClose}>
      <div className={styles.sheet}>
        <header className={styles.bar}>
          {company ? (
            <GeneralPressable className={styles.action} accessibilityLabel="返回潜客列表" onPress={toList}>
              <ChevronLeft size={22} aria-hidden />
            </GeneralPressable>
          ) : (
            <span className={styles.balance} />
          )}
          <h2 className={styles.title}>{title}</h2>
          <GeneralPressable className={styles.action} accessibilityLabel="关闭" onPress={() => onClose()}>
            <X size={20} aria-hidden />
          </GeneralPressable>
        </header>
        <div className={styles.prospects}>
          {company ? (
            <CompanyDetailScopedContent company={company} initialChatId={chatId} readOnly embedded />
          ) : (
            <SharedCompanyList companies={companies} chatId={chatId} onOpenDetail={setCompany} />
          )}
        </div>
      </div>
    </ReportPreviewMobileSheet>
  );
}
