import { ChevronDown, Clock } from 'lucide-react';
import { useState } from 'react';
import { Button } from '@/design/controls/button';
import { useOpenExternalUrl } from '@/design/controls/external-link';
import { useScreenFlag } from '@/design/theme';
import {
  poolCompanyName,
  resolvePoolCardStatusLabel,
  resolvePoolStatusColor,
} from '../../workbench/model/pool-status';
import type { OutreachPoolMemberDetail } from './data';
import { factsOf, siteOf, type OverviewFact } from './facts';
import styles from './prospect.module.css';

/** In a low window these are enough, until somebody wants the others. */
const FACTS_AT_FIRST = 2;

/** The service's own words count. Until the company has been read, nobody knows how it stands. */
export const statusLabelOf = (member: OutreachPoolMemberDetail): string =>
  member.pool_status_label?.trim() || (member.pool_status ? resolvePoolCardStatusLabel(member) : '');

/** Which company it is, how it stands, and what is known of it. */
export function OverviewHeader({ member }: { member: OutreachPoolMemberDetail }) {
  const isLow = useScreenFlag(({ height }) => height < 720);
  const [showsAll, setShowsAll] = useState(false);
  const openUrl = useOpenExternalUrl();
  const facts = factsOf(member);
  const shown = isLow && !showsAll && facts.length > FACTS_AT_FIRST ? facts.slice(0, FACTS_AT_FIRST) : facts;
  const status = statusLabelOf(member);
  const draw = ({ kind, text }: OverviewFact) => {
    if (kind === 'text')
      return (
        <span className="sw-one-line" title={text}>
          {text}
        </span>
      );
    if (kind !== 'domain')
      return (
        <>
          <Clock size={13} aria-hidden />
          {text}
        </>
      );
    const site = siteOf(member, text);
    return site ? (
      <button type="button" onClick={() => openUrl(site)}>
        {text}
      </button>
    ) : (
      text
    );
  };
  return (
    <header className={styles.header}>
      <div>
        <h2>{poolCompanyName(member)}</h2>
        {status ? (
          <span className={styles.status}>
            <i style={{ background: resolvePoolStatusColor(member.pool_status) }} />
            {status}
          </span>
        ) : null}
      </div>
      {facts.length ? (
        <p className={styles.facts}>
          {shown.map((fact) => (
            <span key={fact.kind + fact.text} data-kind={fact.kind}>
              {draw(fact)}
            </span>
          ))}
          {shown.length < facts.length ? (
            <Button size="small" tone="quiet" onClick={() => setShowsAll(true)}>
              展开 {facts.length - shown.length} 项
              <ChevronDown size={14} aria-hidden />
            </Button>
          ) : null}
        </p>
      ) : null}
    </header>
  );
}
