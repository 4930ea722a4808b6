import type { OutreachTargeting } from './form';
import { normalizeStringList } from './string-list';

export const OUTREACH_CONTACT_REQUIREMENT_OPTIONS: readonly { value: string; label: string }[] = [
  { value: 'email_verified', label: '邮箱已验证' },
  { value: 'decision_maker', label: '有决策人职位' },
  { value: 'procurement', label: '有采购职位' },
  { value: 'technical', label: '有技术职位' },
];

export const normalizeOutreachTargeting = (
  targeting: Partial<OutreachTargeting> | null | undefined,
): OutreachTargeting => ({
  mode: targeting?.mode === 'profile' ? 'profile' : 'fixed',
  countries: normalizeStringList(targeting?.countries),
  company_types: normalizeStringList(targeting?.company_types),
  contact_requirements: normalizeStringList(targeting?.contact_requirements),
});
