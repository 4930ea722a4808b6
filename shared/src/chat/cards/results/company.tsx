import { Sparkles } from 'lucide-react';
import { extractCompanyBasicActionsFromMessage } from '@/conversation/results/actions';
import type { ActionCompanyBasic, CompanyBasicMessageAction } from '@/conversation/types';
import { emitCrossPlatformEvent } from '@/platform/events';
import { CardFrame } from './CardFrame';
import { companyText } from './card-texts';
import type { ResultKind } from './kinds';

/** Card of a company's analysis. */
export const CompanyBasicActionCard = (props: { companyBasic: ActionCompanyBasic; onPress(): void }) => (
  <CardFrame kind="company" icon={Sparkles} text={companyText(props.companyBasic)} onPress={props.onPress} />
);

export const company: ResultKind<CompanyBasicMessageAction> = {
  find: (answer) =>
    extractCompanyBasicActionsFromMessage(answer).map((action) => ({
      key: `company-${action.companyBasic.id}`,
      action,
    })),
  Card: ({ action, onPress }) => (
    <CompanyBasicActionCard companyBasic={action.companyBasic} onPress={onPress} />
  ),
  open({ companyBasic }, { chatId, view }) {
    const { id: companyId, display_name, title: companyTitle = '' } = companyBasic;
    const title = display_name || companyTitle;
    if (view.onOpenSharingCompanyDetail) view.onOpenSharingCompanyDetail(companyId);
    else emitCrossPlatformEvent('chat:companyBasicDetailOpen', { chatId, companyId, title, analysis: true });
  },
};
