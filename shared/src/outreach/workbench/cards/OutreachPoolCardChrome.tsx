import { Building2 } from 'lucide-react';
import type { ReactNode } from 'react';
import { Checkbox } from '@/design/controls/checkbox';
import {
  isPoolBatchActiveStatus,
  isPoolBatchWaitingStatus,
  isPoolCardAdjusting,
  isPoolCardDetailDisabled,
  isPoolCardSelectionDisabled,
  poolCompanyName,
  resolvePoolCardStatusLabel,
  resolvePoolStatusColor,
} from '../model/pool-status';
import { resolvePoolAdvice } from '../model/reviews';
import { OutreachPoolAdjustingLine } from './OutreachPoolAdjustingLine';
import styles from './card.module.css';
import { usePoolCompact } from './compact';
import { isCardClick } from './is-card-click';
import type { PoolCardProps } from './props';

/** The handler that opens the company's details; undefined if there are none yet. */
export function openDetailOf({ member, actions, batchStatus }: PoolCardProps): (() => void) | undefined {
  return isPoolCardDetailDisabled(member, isPoolBatchActiveStatus(batchStatus))
    ? undefined
    : () => actions.onOpenDetail(member);
}

interface OutreachPoolCardChromeProps {
  card: PoolCardProps;
  timeLabel?: string | null;
  onOpen?: (() => void) | undefined;
  /** Includes the keyboard-accessible details button. Read-only cards have no footer. */
  footer?: ReactNode;
  children?: ReactNode;
}

/** The common part of all cards: company, advice and status. A click anywhere on the card opens the details. */
export function OutreachPoolCardChrome({
  card,
  timeLabel,
  onOpen,
  footer: actionButtons,
  children,
}: OutreachPoolCardChromeProps) {
  const { member, actions, readOnly, highlighted, batchStatus } = card;
  const footer = readOnly ? null : actionButtons;
  const isCompact = usePoolCompact();
  const isInBatch = isPoolBatchActiveStatus(batchStatus);
  const isWaiting = isPoolBatchWaitingStatus(batchStatus);
  const checked = card.checked || isWaiting;
  const isAdjusting = isPoolCardAdjusting(member, isInBatch);
  const isSelectable = !readOnly && !isPoolCardSelectionDisabled(member, isInBatch);
  const name = poolCompanyName(member);
  const advice = resolvePoolAdvice(member);
  return (
    // oxlint-disable-next-line jsx-a11y/no-noninteractive-element-interactions, jsx-a11y/click-events-have-key-events -- its details button works by keyboard
    <article
      className={styles.card}
      aria-label={name}
      data-compact={isCompact || undefined}
      data-opens={(onOpen && !isCompact) || undefined}
      data-adjusting={isAdjusting || undefined}
      data-highlighted={highlighted || (checked && isSelectable) || undefined}
      onClick={(event) => {
        // In a narrow list users scroll by touching the card, so only its header and notes open the details.
        const isClickArea = !isCompact || (event.target as Element).closest('[data-opens]');
        if (onOpen && isClickArea && isCardClick(event)) onOpen();
      }}
    >
      <header className={styles.head} data-opens={onOpen ? true : undefined}>
        <div className={styles.company}>
          {isSelectable ? (
            <Checkbox
              className={styles.select}
              label={`选择 ${name}`}
              hidesLabel
              checked={checked}
              disabled={isWaiting}
              onChange={() => actions.onToggleSelect(member)}
            />
          ) : null}
          <Building2 size={18} aria-hidden className={styles.companyIcon} />
          <h3 title={name}>
            {onOpen && !footer ? (
              <button type="button" aria-label={`查看详情 ${name}`} onClick={onOpen}>
                {name}
              </button>
            ) : (
              name
            )}
          </h3>
          {isAdjusting ? null : (
            <span className={styles.advice} data-kind={advice.kind}>
              {advice.label}
            </span>
          )}
        </div>
        <div className={styles.state}>
          {timeLabel && !isAdjusting ? <time>{timeLabel}</time> : null}
          <span className={styles.status}>
            <i style={{ background: resolvePoolStatusColor(member.pool_status) }} />
            {resolvePoolCardStatusLabel(member)}
          </span>
        </div>
      </header>
      {isAdjusting ? (
        <OutreachPoolAdjustingLine />
      ) : (
        <>
          {children}
          {footer}
        </>
      )}
    </article>
  );
}
