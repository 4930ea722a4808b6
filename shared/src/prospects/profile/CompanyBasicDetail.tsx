import { Tags } from 'lucide-react';
import { useState } from 'react';
import { useAuthContext } from '@/core/auth';
import { ContentErrorBoundary, LoadFailure } from '@/design/controls/loading';
import { Section } from '@/design/screen';
import { useIsPhone, useToast } from '@/design/theme';
import type { CompanyReportFile, ProspectCompany } from '../data/company';
import { CompanyDialogsProvider, useCompanyDialogs } from '../grouping/CompanyDialogsProvider';
import { CompanyTagPill } from '../grouping/CompanyTagPill';
import { nameOfCompany } from '../rules/company-name';
import { isOwnCompany } from '../rules/rights';
import { EmailVerificationGuideModal, PhoneReport, ProspectCompanyEditForm } from '../shared-parts';
import { TradeRecords } from './slots';
import { ActionBar } from './ActionBar';
import { ChatFindings } from './ChatFindings';
import { useEditing } from './use-editing';
import { Overview } from './Overview';
import { Contacts } from './Contacts';
import styles from './profile.module.css';
import type { CompanyBasicDetailProps } from './props';
import { TradePresence } from './TradePresence';
import { useCompanyRequests } from './use-company-requests';
import { useCurrentCompany } from './use-current-company';

/** The profile of a company: overview, contacts, customs records and results of chats. */
export const CompanyBasicDetail = (props: CompanyBasicDetailProps) => (
  <ContentErrorBoundary fills text="这家公司的资料无法显示" resetKey={props.company}>
    <CompanyDialogsProvider>
      <Profile {...props} />
    </CompanyDialogsProvider>
  </ContentErrorBoundary>
);

function Profile(props: CompanyBasicDetailProps) {
  const { company: initialCompany, readOnly = false, disableOwnerActions = false, embedded = false } = props;
  const { company, refresh, detailsState, isTradeMissing, areChatsKnown } = useCurrentCompany(
    initialCompany,
    readOnly,
  );
  const userId = useAuthContext(({ authData }) => authData?.userId);
  const isPhone = useIsPhone();
  const hasOwnerActions = !readOnly && !disableOwnerActions && isOwnCompany(initialCompany, userId);
  const { isEditing, setEditing } = useEditing(company.id, hasOwnerActions ? props.editRequestId : undefined);
  const [hasEdited, setHasEdited] = useState(false);
  const requests = useCompanyRequests(company, props);
  const { openTags } = useCompanyDialogs();
  const [showsGuide, setShowsGuide] = useState(false);
  const [report, setReport] = useState<CompanyReportFile | null>(null);
  const toast = useToast();
  const edit = () => {
    setEditing(true);
    setHasEdited(true);
  };

  if (isEditing && hasOwnerActions && !props.onRequestEdit) {
    const leave = () => {
      setEditing(false);
      setHasEdited(true);
      void refresh();
    };
    return (
      <div className={styles.profile} data-embedded={embedded || undefined}>
        <ProspectCompanyEditForm
          company={company}
          takesFocus={hasEdited}
          onCancel={leave}
          onSaved={() => {
            leave();
            toast.success('潜客资料已保存');
          }}
        />
      </div>
    );
  }
  const actions = hasOwnerActions ? (
    <ActionBar
      profile={props}
      requests={requests}
      onEdit={props.onRequestEdit ?? edit}
      hasEdited={hasEdited}
      onTag={() => openTags(company)}
    />
  ) : null;
  return (
    <article
      data-select-all
      ref={props.scroller}
      className={styles.profile}
      data-embedded={embedded || undefined}
    >
      {isPhone ? null : (
        <header className={styles.toolbar}>
          <h2 title={nameOfCompany(company)}>{company.display_name || '-'}</h2>
          {actions}
        </header>
      )}
      <div className={styles.content}>
        {company.is_deleted ? <p className={styles.deleted}>该潜客已删除，可在回收站中查看</p> : null}
        <TagRow company={company} onTag={hasOwnerActions ? () => openTags(company) : undefined} />
        <Overview company={company} />
        <Contacts
          company={company}
          detailsState={detailsState}
          refresh={refresh}
          hasOwnerActions={hasOwnerActions}
          embedded={embedded}
          requests={requests}
          onOpenGuide={() => setShowsGuide(true)}
        />
        <TradePresence entries={company.trade_presence} />
        {company.trade_record?.length || isTradeMissing ? (
          <div className={styles.divided}>
            <Section title="海关贸易记录">
              {company.trade_record ? (
                <TradeRecords records={company.trade_record} />
              ) : (
                <LoadFailure text="海关贸易记录加载失败" onRetry={refresh} />
              )}
            </Section>
          </div>
        ) : null}
        {/* Before the chats are known, it would say that there are none. */}
        {areChatsKnown ? (
          <ChatFindings
            company={company}
            selectedChatId={props.selectedChatId}
            analysisRequestId={props.analysisRequestId}
            hideAiAnalysis={props.hideAiAnalysis ?? false}
            onOpenAnalysisTab={props.onOpenAnalysisTab}
            onBackToAnalysisList={props.onBackToAnalysisList}
            onOpenReport={isPhone ? setReport : props.onOpenReportPreviewTab}
          />
        ) : null}
      </div>
      {isPhone && !embedded && actions ? <footer className={styles.bottomBar}>{actions}</footer> : null}
      {showsGuide ? <EmailVerificationGuideModal onClose={() => setShowsGuide(false)} /> : null}
      {report ? (
        <PhoneReport
          file={report}
          isShared={readOnly}
          loadReportMarkdown={props.loadReportMarkdown}
          onClose={() => setReport(null)}
        />
      ) : null}
    </article>
  );
}

function TagRow({ company, onTag }: { company: ProspectCompany; onTag: (() => void) | undefined }) {
  return (
    <div className={styles.tags}>
      <span>标签</span>
      {company.tags?.map((tag) => (
        <CompanyTagPill key={tag.id} tag={tag} />
      ))}
      {onTag ? (
        <button type="button" className={styles.tag} aria-label="标记为" title="标记为" onClick={onTag}>
          <Tags size={14} aria-hidden />
          {company.tags?.length ? null : '标记为'}
        </button>
      ) : company.tags?.length ? null : (
        '-'
      )}
    </div>
  );
}
