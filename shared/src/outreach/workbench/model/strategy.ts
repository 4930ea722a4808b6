import { text } from '@/core/http/read-record';
import type { OutreachPlanCard } from '../../model/plan';

const TITLES = ['昨日', '今日', '策略'] as const;

interface StrategySection {
  title: (typeof TITLES)[number];
  content: string;
}

/** The assistant's notes about a company; empty until planning has finished. */
export const resolveStrategySections = (plan: OutreachPlanCard | null | undefined): StrategySection[] =>
  TITLES.flatMap((title) => {
    const note = text(plan?.daily_digest?.[title])?.trim();
    if (!note) return [];
    // Some notes start with their own heading.
    const rest = note.startsWith(title) ? note.slice(title.length).replace(/^[：:，,\s]+/, '') : note;
    return [{ title, content: rest.trim() || note }];
  });
