import { ChevronLeft, ChevronRight, MessageCircle } from 'lucide-react';
import { useMemo } from 'react';
import { IconButton } from '@/design/controls/button';
import { GeneralPressable } from '@/design/controls/pressable';
import { formatUtcToLocal } from '@/platform/time/format-timestamp';
import { getLocalImageSource } from '@/platform/local-image';
import {
  filterValidCompanyChatLinks,
  getCompanyChatFileDisplayName,
  getCompanyChatLinkId,
  reportsOfLink,
} from '../data/chat-links';
import type { CompanyChatLink, CompanyReportFile, ProspectCompany } from '../data/company';
import { parseAiAnalysisFromAdditionalInfo } from '../rules/ai-analysis';
import { useScrollToAnalysis } from './use-scroll-to-analysis';
import { CompanyAiAnalysisContent } from './CompanyAiAnalysisContent';
import { isValidSelectedChatId } from './valid-chat-id';
import { CompanyOutreachEmailSection } from './CompanyOutreachEmailSection';
import { parseOutreachEmailFromAdditionalInfo } from './outreach-email';
import styles from './findings.module.css';
import type { CompanyBasicDetailProps } from './props';
import profileStyles from './profile.module.css';

interface Props extends Pick<
  CompanyBasicDetailProps,
  'selectedChatId' | 'analysisRequestId' | 'onOpenAnalysisTab' | 'onBackToAnalysisList' | 'hideAiAnalysis'
> {
  company: ProspectCompany;
  /** If missing, reports cannot be opened. */
  onOpenReport: ((file: CompanyReportFile) => void) | undefined;
}

/** Results of chats about a company: a list of all chats, or those of the selected one. */
export function ChatFindings({
  company,
  selectedChatId,
  analysisRequestId,
  hideAiAnalysis,
  ...actions
}: Props) {
  const links = useMemo(() => filterValidCompanyChatLinks(company.chats), [company.chats]);
  const isScoped = isValidSelectedChatId(selectedChatId);
  const selected = isScoped
    ? links.find((link) => getCompanyChatLinkId(link) === String(selectedChatId))
    : undefined;
  const info = selected?.additional_info;
  const mail = useMemo(() => parseOutreachEmailFromAdditionalInfo(info), [info]);
  const findings = useScrollToAnalysis(analysisRequestId, links.length > 0);
  const { onBackToAnalysisList } = actions;
  return (
    <>
      {mail ? <CompanyOutreachEmailSection ref={findings} outreachEmail={mail} /> : null}
      {hideAiAnalysis ? null : (
        <section ref={mail ? undefined : findings} className={profileStyles.divided}>
          {isScoped && onBackToAnalysisList ? (
            <button type="button" className={styles.back} onClick={onBackToAnalysisList}>
              <ChevronLeft size={14} aria-hidden />
              返回 AI 分析列表
            </button>
          ) : null}
          <h3 className={styles.title}>AI 分析</h3>
          {isScoped ? (
            <OneChat link={selected} onOpenReport={actions.onOpenReport} />
          ) : (
            <AllChats links={links} {...actions} />
          )}
        </section>
      )}
    </>
  );
}

function OneChat({
  link,
  onOpenReport,
}: { link: CompanyChatLink | undefined } & Pick<Props, 'onOpenReport'>) {
  const info = link?.additional_info;
  const analysis = useMemo(() => parseAiAnalysisFromAdditionalInfo(info), [info]);
  if (!link) return <p className={styles.none}>未找到与该会话关联的潜客分析记录。</p>;
  return (
    <>
      <CompanyAiAnalysisContent analysis={analysis} />
      <h4 className={styles.reportsTitle}>相关报告</h4>
      {reportsOfLink(link).length ? (
        <Reports link={link} onOpenReport={onOpenReport} />
      ) : (
        <p className={styles.none}>暂无相关报告。</p>
      )}
    </>
  );
}

/** Formats a time as "3-7 09:05", or "-" if it is invalid. */
const createdAt = (time: string | null | undefined): string => {
  const [, month, day, clock] = /-(\d+)-(\d+) (.+)/.exec(formatUtcToLocal(time) ?? '') ?? [];
  return clock ? `${Number(month)}-${Number(day)} ${clock}` : '-';
};

function AllChats({
  links,
  onOpenAnalysisTab,
  onOpenReport,
}: { links: readonly CompanyChatLink[] } & Pick<Props, 'onOpenAnalysisTab' | 'onOpenReport'>) {
  return links.map((link, index) => {
    const chatId = getCompanyChatLinkId(link);
    const open = () => onOpenAnalysisTab?.(chatId);
    return (
      <GeneralPressable
        // A chat can be linked twice.
        key={`${chatId} ${index}`}
        className={styles.chat}
        onPress={open}
        accessibilityLabel={link.chat?.name ?? 'AI 分析'}
      >
        <MessageCircle size={16} aria-hidden />
        <span className={styles.texts}>
          <span>{link.chat?.name}</span>
          <small>创建于 {createdAt(link.chat?.created_at)}</small>
        </span>
        <Reports link={link} onOpenReport={onOpenReport} />
        <IconButton
          Icon={ChevronRight}
          label="查看 AI 分析"
          onClick={(event) => {
            event.stopPropagation();
            open();
          }}
        />
      </GeneralPressable>
    );
  });
}

function Reports({ link, onOpenReport }: { link: CompanyChatLink } & Pick<Props, 'onOpenReport'>) {
  const files = reportsOfLink(link);
  if (!files.length) return null;
  return (
    <span className={styles.reports}>
      {files.map((file) => (
        <GeneralPressable
          key={file.id}
          className={styles.report}
          {...(onOpenReport ? { onPress: () => onOpenReport(file) } : { hoverEnabled: false })}
        >
          <img src={getLocalImageSource('customer/doc_type_3x.png').uri} alt="" width={24} height={24} />
          <span>{getCompanyChatFileDisplayName(file)}</span>
        </GeneralPressable>
      ))}
    </span>
  );
}
