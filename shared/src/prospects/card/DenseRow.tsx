import { QuoteButton, RestoreButton, RowMenu } from './ActionBar';
import styles from './card.module.css';
import type { CompanyBasicCardProps } from './props';
import { ChannelBadges, Name, OutreachButton, PoolChip, PriorityMark, SelectionBox } from './RowParts';
import type { CardActions } from './use-card-actions';

/** The compact layout for narrow lists: three short lines. */
export function DenseRow({ card, row }: { card: CardActions; row: CompanyBasicCardProps }) {
  const { values, hasOwnerActions } = card;
  const [first] = values.contacts;
  return (
    <>
      <div className={styles.header}>
        <div className={styles.identity}>
          <SelectionBox card={card} {...row} />
          <Name card={card} />
        </div>
        <div className={styles.actions}>
          <RestoreButton card={card} />
          {hasOwnerActions ? (
            <div className={styles.quick} data-selecting={row.selectionMode || undefined}>
              <QuoteButton card={card} isTourStep={row.enableWalkitQuoteStep === true} />
              <OutreachButton card={card} />
            </div>
          ) : null}
          <PriorityMark priority={values.priority} />
          <RowMenu card={card} />
        </div>
      </div>
      <div className={styles.line}>
        <span className={styles.short}>{[...values.chips, values.products].join(' · ')}</span>
        <PoolChip card={card} />
        <span className={styles.count}>
          邮箱 {values.emails} · 已验证 {values.verifiedEmails}
        </span>
      </div>
      <div className={styles.line}>
        <span className={styles.short}>
          {first
            ? `联系人 ${values.contacts.length} 位 · ${first.name || '—'}${first.title ? `（${first.title}）` : ''}`
            : '未找到关键联系人'}
        </span>
        {first ? <ChannelBadges contact={first} /> : null}
      </div>
    </>
  );
}
