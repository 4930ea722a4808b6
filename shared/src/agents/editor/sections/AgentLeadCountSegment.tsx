import { Crown } from 'lucide-react';
import { useState } from 'react';
import { useOpenMembershipCenter } from '@/credit/use-open-membership-center';
import { ControlGroup } from '@/design/controls/group';
import { classes } from '@/design/controls/style';
import {
  AGENT_ALL_LEAD_COUNT_OPTIONS,
  AGENT_LEAD_COUNT_OPTIONS,
  DEFAULT_TARGET_LEAD_COUNT,
} from '../../model/options';
import { canSelectLeadCount, LEAD_COUNT_LIMIT_BY_TIER } from '../../model/tier-limits';
import { useMemberLimits } from '../../use-member-limits';
import choices from '../frame/choices.module.css';
import { LeadCountLimitExceededModal } from './LeadCountLimitExceededModal';
import styles from './sections.module.css';

interface Props {
  value: number | undefined;
  onChange: (count: number) => void;
  hasError?: boolean;
  readOnly?: boolean;
}

/** The number of companies per run. Choices above the membership's limit open an upgrade dialog. */
export function AgentLeadCountSegment({ value, onChange, hasError = false, readOnly = false }: Props) {
  const { tier, isInOrganization, allowsAnyLeadCount } = useMemberLimits();
  const openMembership = useOpenMembershipCenter();
  const [refusedCount, setRefusedCount] = useState<number | null>(null);
  if (readOnly) return <span>{value ? `${value}条` : '—'}</span>;

  return (
    <>
      <ControlGroup
        role="radiogroup"
        label="每次找几家"
        className={classes(choices.choices, styles.counts)}
        data-invalid={hasError || undefined}
      >
        {(isInOrganization ? AGENT_ALL_LEAD_COUNT_OPTIONS : AGENT_LEAD_COUNT_OPTIONS).map((count) => {
          const isLocked = !canSelectLeadCount(count, tier, allowsAnyLeadCount);
          return (
            <button
              key={count}
              type="button"
              role="radio"
              aria-checked={count === value}
              data-locked={isLocked || undefined}
              onClick={() => (isLocked ? setRefusedCount(count) : onChange(count))}
            >
              {count}条{isLocked ? <Crown size={14} aria-label="需要升级会员" /> : null}
            </button>
          );
        })}
      </ControlGroup>
      <LeadCountLimitExceededModal
        visible={refusedCount !== null}
        requestedCount={refusedCount ?? DEFAULT_TARGET_LEAD_COUNT}
        limit={LEAD_COUNT_LIMIT_BY_TIER[tier]}
        memberType={tier}
        onClose={() => setRefusedCount(null)}
        onUpgrade={() => {
          setRefusedCount(null);
          openMembership();
        }}
      />
    </>
  );
}
