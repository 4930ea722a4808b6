import { Sparkles } from 'lucide-react';
import type { ActionCompanyBasic } from '../../types';
import { CardFrame } from './CardFrame';
import { companyText } from './card-texts';

/** The analysis of one company. */
export function CompanyResultCard(props: { companyBasic: ActionCompanyBasic; onPress(): void }) {
  const { title, status, isFinished, details } = companyText(props.companyBasic);
  return (
    <CardFrame
      kind="company"
      icon={Sparkles}
      title={title}
      status={{ text: status, isFinished }}
      details={details}
      onPress={props.onPress}
    />
  );
}
