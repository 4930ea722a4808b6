import { Crown } from 'lucide-react';
import { useState } from 'react';
import { useOpenMembershipCenter } from '@/credit/use-open-membership-center';
import { useCreditContext } from '@/credit/store';
import { ControlGroup } from '@/design/controls/group';
import { classes } from '@/design/controls/style';
import { useNavigationContext } from '@/navigation/navigation-context';
import { isInActiveOrganization } from '@/navigation/organization-role';
import {
  AGENT_ALL_LEAD_COUNT_OPTIONS,
  AGENT_LEAD_COUNT_OPTIONS,
  DEFAULT_TARGET_LEAD_COUNT,
} from '../../model/options';
import { canSelectLeadCount, LEAD_COUNT_LIMIT_BY_TIER } from '../../model/tier-limits';
import choices from '../frame/choices.module.css';
import { LeadCountLimitExceededModal } from './LeadCountLimitExceededModal';
import styles from './sections.module.css';

interface Props {
  value: number | undefined;
  onChange: (count: number) => void;
  hasError?: boolean;
  readOnly?: boolean;
}

/** How many companies one run looks for; what the membership does not allow explains itself when pressed. */
export function AgentLeadCountSegment({ value, onChange, hasError = false, readOnly = false }: Props) {
  const tier = useCreditContext((state) => state.memberType);
  const isMember = useNavigationContext((state) => isInActiveOrganization(state.userInfo));
  const openMembership = useOpenMembershipCenter();
  const [wanted, setWanted] = useState<number | null>(null);
  if (readOnly) return <span>{value ? `${value}条` : '—'}</span>;

  const press = (count: number) =>
    canSelectLeadCount(count, tier, isMember) ? onChange(count) : setWanted(count);
  return (
    <>
      <ControlGroup
        role="radiogroup"
        label="每次找几家"
        className={classes(choices.choices, styles.counts)}
        data-wrong={hasError || undefined}
      >
        {(isMember ? AGENT_ALL_LEAD_COUNT_OPTIONS : AGENT_LEAD_COUNT_OPTIONS).map((count) => {
          const isLocked = !canSelectLeadCount(count, tier, isMember);
          return (
            <button
              key={count}
              type="button"
              role="radio"
              aria-checked={count === value}
              data-locked={isLocked || undefined}
              onClick={() => press(count)}
            >
              {count}条{isLocked ? <Crown size={14} aria-label="需要升级会员" /> : null}
            </button>
          );
        })}
      </ControlGroup>
      <LeadCountLimitExceededModal
        visible={wanted !== null}
        requestedCount={wanted ?? DEFAULT_TARGET_LEAD_COUNT}
        limit={LEAD_COUNT_LIMIT_BY_TIER[tier]}
        memberType={tier}
        onClose={() => setWanted(null)}
        onUpgrade={() => {
          setWanted(null);
          openMembership();
        }}
      />
    </>
  );
}
