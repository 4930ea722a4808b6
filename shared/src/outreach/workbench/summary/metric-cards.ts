import { Building2, Mail, type LucideIcon } from 'lucide-react';
import type { OutreachDayMetrics } from '../../model/daily-digest';

export interface MetricCard {
  key: 'prospects' | 'email';
  Icon: LucideIcon;
  label: string;
  value: number;
  unit: string;
  details: readonly { label: string; value: number; unit: string }[];
}

/** The metrics to display; zero values are omitted. */
export function metricCards(metrics: Partial<OutreachDayMetrics> | null | undefined): MetricCard[] {
  const { prospects_touched = 0, purchase_intent = 0, email } = metrics ?? {};
  const cards: MetricCard[] = [
    {
      key: 'prospects',
      Icon: Building2,
      label: '触达潜客',
      value: prospects_touched,
      unit: '家',
      details: [{ label: '采购意向', value: purchase_intent, unit: '家' }],
    },
    {
      key: 'email',
      Icon: Mail,
      label: '发开发信',
      value: email?.sent ?? 0,
      unit: '封',
      details: [
        { label: '已读', value: email?.read ?? 0, unit: '封' },
        { label: '已回复', value: email?.replied ?? 0, unit: '封' },
      ],
    },
  ];
  return cards.filter(({ value }) => value > 0);
}
