import { ChevronRight, FileText, MessageCircle } from 'lucide-react';
import { Section } from '@/design/screen';
import { parseAiAnalysisFromAdditionalInfo } from '@/prospects/rules/ai-analysis';
import {
  getCompanyChatFileDisplayName,
  getCompanyChatLinkId,
  reportsOfLink,
} from '@/prospects/data/chat-links';
import type { CompanyChatLink, CompanyReportFile } from '@/prospects/data/company';
import { CompanyAiAnalysisContent } from '@/prospects/profile/CompanyAiAnalysisContent';
import { shortMoment } from '../../results/card-texts';
import styles from './company-chats.module.css';

interface ReportsProps {
  link: CompanyChatLink;
  onOpenReport(file: CompanyReportFile): void;
}

const Reports = ({ link, onOpenReport }: ReportsProps) =>
  reportsOfLink(link).map((file) => (
    <button key={file.id} type="button" className={styles.report} onClick={() => onOpenReport(file)}>
      <FileText size={15} aria-hidden />
      <span>{getCompanyChatFileDisplayName(file)}</span>
    </button>
  ));

/** What one chat made of a company, and the reports that it wrote. */
export function CompanyAnalysis({ link, onOpenReport }: ReportsProps) {
  return (
    <>
      <Section title="AI 分析">
        <div className={styles.analysis}>
          <CompanyAiAnalysisContent analysis={parseAiAnalysisFromAdditionalInfo(link.additional_info)} />
        </div>
      </Section>
      <Section title="相关报告">
        {reportsOfLink(link).length ? (
          <Reports link={link} onOpenReport={onOpenReport} />
        ) : (
          <p className={styles.none}>暂无相关报告。</p>
        )}
      </Section>
    </>
  );
}

interface Props {
  links: readonly CompanyChatLink[];
  onOpenAnalysis(chatId: string): void;
  onOpenReport(file: CompanyReportFile): void;
}

/** The chats that looked closely at a company; each opens what it found out. */
export function CompanyChats({ links, onOpenAnalysis, onOpenReport }: Props) {
  return (
    <ul className={styles.chats}>
      {links.map((link) => {
        const chatId = getCompanyChatLinkId(link);
        return (
          <li key={chatId}>
            <button type="button" className={styles.chat} onClick={() => onOpenAnalysis(chatId)}>
              <MessageCircle size={16} aria-hidden />
              <span>
                {link.chat?.name}
                <small>创建于 {shortMoment(link.chat?.created_at) || '-'}</small>
              </span>
              <ChevronRight size={16} aria-hidden />
            </button>
            <Reports link={link} onOpenReport={onOpenReport} />
          </li>
        );
      })}
    </ul>
  );
}
