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
import { buildFacts, resolveWebsite, type OverviewFact } from './facts';
import styles from './prospect.module.css';

/** Number of facts shown in low windows until the user expands the list. */
const COLLAPSED_FACT_COUNT = 2;

/** Prefers the service's label. Empty while only the company's id and name are known. */
export const resolveStatusLabel = (member: OutreachPoolMemberDetail): string =>
  member.pool_status_label?.trim() || (member.pool_status ? resolvePoolCardStatusLabel(member) : '');

/** The company's name, status and basic facts. */
export function OverviewHeader({ member }: { member: OutreachPoolMemberDetail }) {
  const isLowWindow = useScreenFlag(({ height }) => height < 720);
  const [showsAll, setShowsAll] = useState(false);
  const openUrl = useOpenExternalUrl();
  const facts = buildFacts(member);
  const visibleFacts = isLowWindow && !showsAll ? facts.slice(0, COLLAPSED_FACT_COUNT) : facts;
  const status = resolveStatusLabel(member);
  const renderFact = ({ kind, text }: OverviewFact) => {
    if (kind === 'text')
      return (
        <span className="sw-one-line" title={text}>
          {text}
        </span>
      );
    if (kind === 'domain') {
      const site = resolveWebsite(member, text);
      return site ? (
        <button type="button" onClick={() => openUrl(site)}>
          {text}
        </button>
      ) : (
        text
      );
    }
    return (
      <>
        <Clock size={13} aria-hidden />
        {text}
      </>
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
          {visibleFacts.map((fact) => (
            <span key={fact.kind + fact.text} data-kind={fact.kind}>
              {renderFact(fact)}
            </span>
          ))}
          {visibleFacts.length < facts.length ? (
            <Button size="small" tone="quiet" onClick={() => setShowsAll(true)}>
              展开 {facts.length - visibleFacts.length} 项
              <ChevronDown size={14} aria-hidden />
            </Button>
          ) : null}
        </p>
      ) : null}
    </header>
  );
}
