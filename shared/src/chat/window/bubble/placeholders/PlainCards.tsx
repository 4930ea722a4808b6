import { ArrowUpRight, Building2, FileText, Globe, Sparkles, type LucideIcon } from 'lucide-react';
import { GeneralPressable } from '@/design/controls/pressable';
import { formatUtcToLocal } from '@/platform/time';
import type { CompanyCardProps, CustomsCardProps, ProspectListCardProps, ReportCardProps } from '../slots';
import { textOf } from '../text-of';
import styles from './placeholders.module.css';

interface Finished {
  updated_at?: string;
  created_at?: string;
}
const finishedAt = ({ updated_at, created_at }: Finished): string => {
  const time = formatUtcToLocal(updated_at || created_at, 'mm-dd hh:MM');
  return time && `完成于 ${time}`;
};

function PlainCard({
  icon: Icon,
  title,
  meta,
  onPress,
}: {
  icon: LucideIcon;
  title: string;
  meta: string[];
  onPress: () => void;
}) {
  return (
    <GeneralPressable className={styles.card} hoverType="shadow" onPress={onPress}>
      <span className={styles.icon}>
        <Icon size={18} strokeWidth={1.8} aria-hidden />
      </span>
      <span className={styles.words}>
        <span className={styles.title}>{title}</span>
        <span className={styles.meta}>{meta.filter(Boolean).join(' · ')}</span>
      </span>
      <ArrowUpRight className={styles.arrow} size={16} aria-hidden />
    </GeneralPressable>
  );
}

export function PlainReportCard({ action, onPress }: ReportCardProps) {
  const { key = '', name, status } = action;
  const title = name || (key ? key.split('/').at(-1) || key : '报告正在生成中...');
  const meta = [status?.trim() || (key ? '已完成' : '生成中…'), key ? finishedAt(action) : ''];
  return <PlainCard icon={FileText} title={title} meta={meta} onPress={onPress} />;
}

export function PlainProspectListCard({ card, onPress }: ProspectListCardProps) {
  const status = textOf(card.status);
  const meta = [status || '已完成', status === '已完成' ? finishedAt(card) : ''];
  return (
    <PlainCard icon={Building2} title={textOf(card.title) || '潜客列表'} meta={meta} onPress={onPress} />
  );
}

export function PlainCompanyCard({ companyBasic, onPress }: CompanyCardProps) {
  const { display_name, title = '', status } = companyBasic;
  const name = (display_name || title).trim() || 'AI 分析';
  const meta = [status?.trim() || '已完成', finishedAt(companyBasic)];
  return <PlainCard icon={Sparkles} title={`${name}的AI分析`} meta={meta} onPress={onPress} />;
}

export function PlainCustomsCard({ action, onPress }: CustomsCardProps) {
  const meta = [`已查询到 ${action.record.length} 条海关数据`];
  return (
    <PlainCard icon={Globe} title={`${action.company_name ?? ''}的海关数据`} meta={meta} onPress={onPress} />
  );
}
