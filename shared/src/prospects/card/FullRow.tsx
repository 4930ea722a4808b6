import { ChevronRight } from 'lucide-react';
import type { ReactNode } from 'react';
import { OutsideLink } from '@/design/controls/external-link';
import { ActionBar } from './ActionBar';
import styles from './card.module.css';
import type { CompanyBasicCardProps } from './props';
import type { useRowFit } from './row-fit';
import { ChannelBadges, IdentityChips, Name, PriorityMark, SelectionBox, SideChips } from './RowParts';
import type { CardActions } from './use-card-actions';

interface FullRowProps {
  card: CardActions;
  row: CompanyBasicCardProps;
  isNarrow: boolean;
  fit: ReturnType<typeof useRowFit>['parts'];
}

const Fact = ({ label, children }: { label: string; children: ReactNode }) => (
  <div>
    <dt>{label}</dt>
    <dd>{children}</dd>
  </div>
);

/** The full layout: identity, facts and contacts. In the narrow layout, chips and actions have lines of their own. */
export function FullRow({ card, row, isNarrow, fit }: FullRowProps) {
  const { values, isDeleted } = card;
  const { website, chips, contacts } = values;
  const actions = <ActionBar ref={fit.actions} card={card} isTourStep={row.enableWalkitQuoteStep === true} />;
  const priority = <PriorityMark ref={fit.priority} priority={values.priority} />;
  return (
    <>
      {/* An invisible copy, to measure whether identity and actions fit into one line. */}
      <div className={styles.ghost} aria-hidden>
        <span ref={fit.identity} className={styles.identity}>
          {row.selectionMode ? <span className={styles.tick} /> : null}
          <Name card={card} />
          <span>{website.href ? `${website.label} ↗` : website.label}</span>
          <IdentityChips chips={chips} />
        </span>
      </div>
      <div ref={fit.header} className={styles.header}>
        <div className={styles.identity}>
          <SelectionBox card={card} {...row} />
          <Name card={card} />
          {website.href && !isDeleted ? (
            <OutsideLink className={styles.site} href={website.href} onOpen={card.openSite}>
              {website.label} ↗
            </OutsideLink>
          ) : (
            <span className={styles.site}>{website.label}</span>
          )}
          {isNarrow ? null : <IdentityChips chips={chips} />}
        </div>
        {isNarrow ? null : actions}
        {priority}
      </div>
      {isNarrow && chips.length ? (
        <div className={styles.chips}>
          <IdentityChips chips={chips} />
        </div>
      ) : null}
      <dl className={styles.facts}>
        <Fact label="主营产品">{values.products}</Fact>
        <Fact label="贸易记录">{values.trade}</Fact>
        <Fact label="联系人">{contacts.length} 位</Fact>
        <Fact label="邮箱">
          {values.emails} 个 · 已验证 {values.verifiedEmails}
        </Fact>
        <Fact label="发现于">{values.foundAt}</Fact>
      </dl>
      <div className={styles.contacts}>
        <span className={styles.label}>关键联系人</span>
        {contacts.slice(0, 3).map((contact, index) => (
          // Names are not unique.
          <span key={contact.contact_uid ?? index} className={styles.contact}>
            <span className={styles.contactName}>{contact.name || '—'}</span>
            {contact.title ? <span className={styles.title}>{contact.title}</span> : null}
            <ChannelBadges contact={contact} />
          </span>
        ))}
        {contacts.length ? null : <span className={styles.label}>未找到关键联系人</span>}
        {isNarrow ? null : (
          <span className={styles.side}>
            <SideChips card={card} />
            {row.onOpenDetail && !isDeleted ? (
              <button type="button" className={styles.more} onClick={card.openProfile}>
                查看完整资料
                <ChevronRight size={14} aria-hidden />
              </button>
            ) : null}
          </span>
        )}
      </div>
      {isNarrow ? (
        <div className={styles.footer}>
          <span className={styles.side}>
            <SideChips card={card} />
          </span>
          {actions}
        </div>
      ) : null}
    </>
  );
}
