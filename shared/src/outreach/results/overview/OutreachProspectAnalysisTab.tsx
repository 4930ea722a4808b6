import { ChevronDown, ChevronUp } from 'lucide-react';
import { useState } from 'react';
import { useReading } from '@/core/reading';
import { Loaded } from '@/design/screen';
import { filterValidCompanyChatLinks, getCompanyChatLinkId } from '@/prospects/data/chat-links';
import type { CompanyChatLink } from '@/prospects/data/company';
import { CompanyAiAnalysisContent } from '@/prospects/profile/CompanyAiAnalysisContent';
import { parseAiAnalysisFromAdditionalInfo, type CompanyAiAnalysis } from '@/prospects/rules/ai-analysis';
import { useCustomerContext } from '@/prospects/store/store';
import { readUtc } from '@/platform/time';
import { clockTime, monthAndDay } from '@/platform/time/digits';
import styles from './analysis.module.css';
import { OverviewEmptyText } from './OverviewSection';

export function formatChatCreatedLabel(time: string | null | undefined): string {
  const date = readUtc(time);
  return date ? `创建于 ${monthAndDay(date)} ${clockTime(date)}` : '创建于 -';
}

const countAnalysisSections = (analysis: CompanyAiAnalysis): number =>
  analysis.mode === 'blocks' ? analysis.blocks.length : analysis.entries.length;

interface Analysis {
  id: string;
  link: CompanyChatLink;
  analysis: CompanyAiAnalysis;
}
export const readAnalyses = (chats: unknown): Analysis[] =>
  filterValidCompanyChatLinks(chats).flatMap((link) => {
    const analysis = parseAiAnalysisFromAdditionalInfo(link.additional_info);
    return analysis && countAnalysisSections(analysis)
      ? [{ id: getCompanyChatLinkId(link), link, analysis }]
      : [];
  });

/** AI analyses of the company from earlier chats, one card for each chat. */
export function OutreachProspectAnalysisTab({ companyBasicId }: { companyBasicId: number }) {
  const refresh = useCustomerContext((state) => state.refreshSpecificCompany);
  const analyses = useReading<Analysis[]>(['analyses of a company', companyBasicId], async () => {
    const newest = await refresh(companyBasicId);
    return newest ? { data: readAnalyses(newest.chats), status: 200 } : { error: '加载失败', status: 0 };
  });
  const [toggled, setToggled] = useState<Readonly<Record<string, boolean>>>({});
  return (
    <Loaded reading={analyses} name="AI 分析" empty={<OverviewEmptyText text="暂无 AI 分析内容。" />}>
      {(loadedAnalyses) =>
        loadedAnalyses.map(({ id, link: { chat }, analysis }, index) => {
          const isOpen = toggled[id] ?? index === 0;
          const Caret = isOpen ? ChevronUp : ChevronDown;
          return (
            <section key={id} className={styles.card}>
              <button
                type="button"
                aria-expanded={isOpen}
                onClick={() => setToggled((current) => ({ ...current, [id]: !isOpen }))}
              >
                <span>
                  <b>{chat?.name?.trim() || `会话 #${id}`}</b>
                  <small>
                    {formatChatCreatedLabel(chat?.created_at)} · {countAnalysisSections(analysis)} 项分析
                  </small>
                </span>
                <Caret size={16} aria-hidden />
              </button>
              {isOpen ? <CompanyAiAnalysisContent analysis={analysis} /> : null}
            </section>
          );
        })
      }
    </Loaded>
  );
}
