import { Sparkles } from 'lucide-react';
import type { ActionCompanyBasic } from '@/conversation/types';
import { CardFrame } from './CardFrame';
import { companyText } from './card-texts';

/** Card of a company's analysis. */
export const CompanyBasicActionCard = (props: { companyBasic: ActionCompanyBasic; onPress(): void }) => (
  <CardFrame kind="company" icon={Sparkles} text={companyText(props.companyBasic)} onPress={props.onPress} />
);
