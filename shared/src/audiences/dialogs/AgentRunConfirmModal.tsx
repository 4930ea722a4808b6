import { useState } from 'react';
import { AgentFormFeatureToggle } from '@/agents/editor/frame/AgentFormFeatureToggle';
import { isContactPolicyEnabled, type ContactsChoice } from '@/agents/model/contact-policy';
import { AGENT_COPY } from '@/agents/model/texts';
import { AGENT_ALL_LEAD_COUNT_OPTIONS, AGENT_LEAD_COUNT_OPTIONS } from '@/agents/model/options';
import type { AgentPromptSlots } from '@/agents/model/record';
import {
  AGENT_POINTS_PER_LEAD_WITH_EMAIL,
  AGENT_POINTS_PER_LEAD_WITHOUT_EMAIL,
  AGENT_PRICING_URL,
  CONTACTS_SURCHARGE,
} from '@/agents/model/run-cost';
import { normalizeTargetLeadCount } from '@/agents/model/tier-limits';
import { useMemberLimits } from '@/agents/use-member-limits';
import { serviceWebAddress } from '@/core/web-address';
import { usePointsToSpend } from '@/credit/use-points-to-spend';
import { Button } from '@/design/controls/button';
import { Checkbox } from '@/design/controls/checkbox';
import { useOpenExternalUrl } from '@/design/controls/external-link';
import { Spinner } from '@/design/controls/loading';
import { DialogCancel, FormDialog } from '@/design/controls/modal';
import { SegmentedControl } from '@/design/controls/segments';
import { PointsCoin } from '@/design/icons-product';
import styles from './run-confirm.module.css';

const { format: formatPoints } = new Intl.NumberFormat('en-US', { maximumFractionDigits: 0 });

export interface AgentRunConfirmProps {
  /** Empty if the audience has none. */
  agentName: string;
  /** The audience's configuration. Without one, as for a new audience, the dialog proposes defaults. */
  promptSlots?: AgentPromptSlots | undefined;
  /** The run is being started. */
  submitting: boolean;
  onCancel: () => void;
  /** Called each time the user toggles the contact search. */
  onContactsChoiceChange?: (choice: ContactsChoice) => void;
  /** `skipsToday` is the checkbox "今天不再询问". The screens ignore it: each run costs points and must be confirmed. */
  onConfirm: (choice: ContactsChoice, skipsToday: boolean, leadCount: number) => void;
}

/** Confirms a run, with the number of companies and the price. */
export function AgentRunConfirmModal(props: AgentRunConfirmProps) {
  const { agentName, promptSlots = {}, submitting, onCancel, onContactsChoiceChange } = props;
  const { tier, isInOrganization, allowsAnyLeadCount } = useMemberLimits();
  const openUrl = useOpenExternalUrl();
  // Null until the user chooses; the defaults may still change while data is loading.
  const [count, setCount] = useState<number | null>(null);
  const [choice, setChoice] = useState<ContactsChoice | null>(null);
  const [skipsToday, setSkipsToday] = useState(false);

  const counts = isInOrganization ? AGENT_ALL_LEAD_COUNT_OPTIONS : AGENT_LEAD_COUNT_OPTIONS;
  const leadCount =
    count ?? normalizeTargetLeadCount(promptSlots.run?.target_lead_count, tier, allowsAnyLeadCount);
  const contacts = choice ?? (isContactPolicyEnabled(promptSlots) ? 'hunter' : 'self');
  const hasContacts = contacts === 'hunter';
  const toggleContacts = () => {
    const next = hasContacts ? 'self' : 'hunter';
    setChoice(next);
    onContactsChoiceChange?.(next);
  };
  return (
    <FormDialog
      visible
      onClose={onCancel}
      title={`开始找客「${agentName || '客群'}」`}
      width={560}
      maxBodyHeight={620}
      foot={
        <>
          <DialogCancel disabled={submitting}>{AGENT_COPY.runConfirmCancel}</DialogCancel>
          <Button
            tone="primary"
            className={styles.confirm}
            disabled={submitting}
            aria-busy={submitting || undefined}
            onClick={() => props.onConfirm(contacts, skipsToday, leadCount)}
          >
            {submitting ? <Spinner size={16} color="#fff" /> : '确认找客'}
          </Button>
        </>
      }
    >
      <div className={styles.body}>
        <p>按当前设置去找客户。确认后就在本页看进度，不会跳转到对话，对话里也不会再问一遍。</p>
        <div className={styles.count}>
          <span>本次找几家</span>
          <SegmentedControl
            label="本次找几家"
            fills
            segments={counts.map((value) => ({ value, label: `${value} 家`, disabled: submitting }))}
            value={leadCount}
            onChange={setCount}
          />
        </div>
        <AgentFormFeatureToggle
          label="找关键联系人"
          enabled={hasContacts}
          readOnly={submitting}
          onToggle={toggleContacts}
          extraInfo={
            <>
              每家多 <PointsCoin size={14} /> {CONTACTS_SURCHARGE}；没找到联系人的不扣这部分费用
            </>
          }
        />
        <RunCost leadCount={leadCount} hasContacts={hasContacts} />
        <div className={styles.more}>
          <Checkbox
            label="今天不再询问，直接按以上设置找客"
            checked={skipsToday}
            disabled={submitting}
            onChange={setSkipsToday}
          />
          <button
            type="button"
            disabled={submitting}
            onClick={() => openUrl(serviceWebAddress(AGENT_PRICING_URL))}
          >
            消耗规则
          </button>
        </div>
      </div>
    </FormDialog>
  );
}

/** The estimated price of the run, and the user's points. */
function RunCost({ leadCount, hasContacts }: { leadCount: number; hasContacts: boolean }) {
  const balance = usePointsToSpend(formatPoints);
  const price = hasContacts ? AGENT_POINTS_PER_LEAD_WITH_EMAIL : AGENT_POINTS_PER_LEAD_WITHOUT_EMAIL;
  return (
    <dl className={styles.cost}>
      <div className={styles.estimate}>
        <dt>预计花费</dt>
        <dd>
          <PointsCoin size={20} />
          {formatPoints(leadCount * price)}
        </dd>
      </div>
      <p>
        {leadCount} 家 × {price}（{hasContacts ? '含' : '不含'}联系人），按实际找到的家数结算
      </p>
      <div>
        <dt>当前余额</dt>
        <dd>
          <PointsCoin size={16} />
          {balance}
        </dd>
      </div>
    </dl>
  );
}
