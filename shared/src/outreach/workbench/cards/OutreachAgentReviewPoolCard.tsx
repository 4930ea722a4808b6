import { ArrowLeftRight, CircleUserRound, Plus, Trash2, type LucideIcon } from 'lucide-react';
import { OutreachBilingualText } from '../../bilingual/OutreachBilingualText';
import type { OutreachAgentReview, OutreachReviewKind } from '../../model/review';
import { resolveReviewCreatedLabel } from '../model/clock';
import {
  poolReviewDisplayContent,
  resolvePoolReviewActionSpec,
  resolvePoolReviewPlan,
  reviewsOfAdvice,
} from '../model/reviews';
import { footerActions } from './footer-actions';
import { openDetailOf, OutreachPoolCardChrome } from './OutreachPoolCardChrome';
import { OutreachPoolCardFooter } from './OutreachPoolCardFooter';
import type { PoolCardProps } from './props';
import styles from './steps.module.css';
import { StrategyNotes } from './StrategyNotes';
import { OutreachPoolTaskRow } from './OutreachPoolTaskRow';
import { useExpandedRows } from './use-expanded-rows';
import { useReviewDecisions } from './use-review-decisions';

const REVIEW_ACTION_ICONS: Record<OutreachReviewKind, LucideIcon> = {
  outreach_pool_fill: Plus,
  outreach_complete: CircleUserRound,
  outreach_reject: ArrowLeftRight,
};

/** A company with proposals of the assistant. */
export function OutreachAgentReviewPoolCard(props: PoolCardProps) {
  const { member, actions, readOnly, busyKey } = props;
  const { reviews = [], company_basic_id } = member;
  const decisions = useReviewDecisions(props);
  const rows = useExpandedRows();
  const onOpen = openDetailOf(props);
  const isBlocked = decisions.isBusy || busyKey !== '';
  const { onHumanTakeover, onReturnToSea, ...buttons } = footerActions(props);
  // A proposed company is not in the pool yet, so it can be neither taken over nor returned.
  const isInPool = !reviews.some(({ kind }) => kind === 'outreach_pool_fill');

  const renderRow = (review: OutreachAgentReview) => {
    const spec = resolvePoolReviewActionSpec(review.kind, review.payload?.plan_failure);
    if (!spec) return null;
    const content = poolReviewDisplayContent(review, company_basic_id);
    const key = String(review.id);
    const isConfirming = decisions.isRunning('confirm', review);
    return (
      <OutreachPoolTaskRow
        key={key}
        actionLabel={spec.kindLabel}
        ActionIcon={REVIEW_ACTION_ICONS[review.kind as OutreachReviewKind]}
        statusLabel="待审批"
        statusTone="awaiting"
        timeLabel={resolveReviewCreatedLabel(review.created_at)}
        summary={
          [content.primary, content.secondary].filter(Boolean).join(' · ') ||
          review.title?.trim() ||
          spec.kindLabel
        }
        blockedReason={decisions.failures[review.id] || content.blockedReason}
        expanded={rows.isExpanded(key)}
        onToggleExpand={content.excerpt ? () => rows.toggle(key) : undefined}
        expandedContent={<Excerpt text={content.excerpt ?? ''} />}
        secondaryAction={
          readOnly
            ? null
            : {
                label: spec.rejectLabel,
                Icon: Trash2,
                busy: decisions.isRunning('reject', review),
                disabled: isBlocked,
                onPress: () => void decisions.reject(review),
              }
        }
        primaryAction={
          readOnly
            ? null
            : {
                label: isConfirming ? '批准中...' : spec.confirmLabel,
                busy: isConfirming,
                disabled: isBlocked,
                onPress: () => {
                  if (spec.confirmAction === 'human_takeover') actions.onHumanTakeover(member);
                  else void decisions.confirm(review);
                },
              }
        }
      />
    );
  };

  return (
    <OutreachPoolCardChrome
      card={props}
      onOpen={onOpen}
      footer={
        <OutreachPoolCardFooter
          {...buttons}
          onHumanTakeover={isInPool ? onHumanTakeover : undefined}
          onReturnToSea={isInPool ? onReturnToSea : undefined}
          onOpenDetail={onOpen}
          approve={
            reviewsOfAdvice(member).length
              ? {
                  label: decisions.isConfirmingAll ? '批准中...' : '批准',
                  onPress: () => void decisions.confirmAll(),
                }
              : null
          }
          disabled={isBlocked}
        />
      }
    >
      <StrategyNotes plan={resolvePoolReviewPlan(member)} />
      <div className={styles.rows}>{reviews.map(renderRow)}</div>
    </OutreachPoolCardChrome>
  );
}

/** The customer's message with its Chinese translation. */
const Excerpt = ({ text }: { text: string }) => (
  <OutreachBilingualText texts={[text]}>
    {(shown) => <blockquote className={styles.excerpt}>{shown[0]}</blockquote>}
  </OutreachBilingualText>
);
