import { ArrowRight } from 'lucide-react';
import { useRef, useState } from 'react';
import { Button } from '@/design/controls/button';
import { OutreachOverviewCompanyFitSection } from './OutreachOverviewCompanyFitSection';
import type { OutreachOverviewAction, OutreachPoolMemberDetail } from './data';
import type { ExpandTarget } from './days';
import { OutreachOverviewEntryPointsSection } from './OutreachOverviewEntryPointsSection';
import { OutreachOverviewFunnelSection } from './OutreachOverviewFunnelSection';
import { OutreachOverviewKeyContactsSection } from './OutreachOverviewKeyContactsSection';
import { OutreachOverviewProgressSection } from './OutreachOverviewProgressSection';
import styles from './prospect.module.css';
import { OutreachOverviewTakeoverCard } from './OutreachOverviewTakeoverCard';

interface OverviewTabProps {
  member: OutreachPoolMemberDetail;
  /** False if the company has left the pool or belongs to another user's assistant. */
  canRevise: boolean;
  resendingStepKey: string | null;
  onRevise: () => void;
  onEdit: ((action: OutreachOverviewAction) => void) | undefined;
  onResend: ((action: OutreachOverviewAction) => void) | undefined;
  onTakeover: (() => void) | undefined;
  onCopyEmail: (address: string) => void;
  onOpenEmailRecords: ((recordId: number | null) => void) | undefined;
}

const scrollTo = (element: HTMLElement | null) =>
  element?.scrollIntoView({ behavior: 'smooth', block: 'start' });

/** Progress, contacts and entry points of one company. */
export function OverviewTab(props: OverviewTabProps) {
  const { member, onOpenEmailRecords } = props;
  const overview = member.overview ?? {};
  const [target, setTarget] = useState<ExpandTarget | null>(null);
  const takeover = useRef<HTMLDivElement>(null);
  const progress = useRef<HTMLDivElement>(null);
  const showDays = (state: ExpandTarget['state']) => () => {
    setTarget({ state, nonce: Date.now() });
    scrollTo(progress.current);
  };
  const openAllMails = onOpenEmailRecords && (() => onOpenEmailRecords(null));
  const revise = { onRevise: props.onRevise, reviseDisabled: !props.canRevise };
  return (
    <>
      <OutreachOverviewFunnelSection
        funnel={overview.funnel}
        onPressPendingHandoff={() => scrollTo(takeover.current)}
        onPressPaused={showDays('paused')}
        onPressBounced={showDays('bounced')}
        onOpenEmailRecords={openAllMails}
      />
      {/* Always mounted: without a card it still serves as scroll target. */}
      <div ref={takeover} className={styles.scrollTarget}>
        <OutreachOverviewTakeoverCard
          card={overview.takeover_card}
          onTakeover={props.onTakeover}
          onCopyEmail={props.onCopyEmail}
          onOpenEmailRecords={openAllMails}
        />
      </div>
      <div ref={progress} className={styles.scrollTarget}>
        <OutreachOverviewProgressSection
          progress={overview.progress}
          keyContacts={overview.key_contacts}
          expandTarget={target}
          onEdit={props.onEdit}
          onResend={props.onResend}
          resendingStepKey={props.resendingStepKey}
          onOpenEmailRecords={onOpenEmailRecords}
          {...revise}
        />
      </div>
      <OutreachOverviewKeyContactsSection contacts={overview.key_contacts} {...revise} />
      <OutreachOverviewEntryPointsSection points={overview.entry_points ?? []} {...revise} />
      <OutreachOverviewCompanyFitSection fit={overview.company_fit} />
      {openAllMails ? (
        <Button tone="quiet" className={styles.all} onClick={openAllMails}>
          查看该客户全部发信记录
          <ArrowRight size={14} aria-hidden />
        </Button>
      ) : null}
    </>
  );
}
