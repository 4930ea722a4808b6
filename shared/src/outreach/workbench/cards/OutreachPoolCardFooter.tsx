import { ArrowLeftRight, CircleUserRound, Pause, Play, Send } from 'lucide-react';
import { Button } from '@/design/controls/button';
import { AiGlowButton } from '../../parts/AiGlowButton';
import styles from './card.module.css';

interface OutreachPoolCardFooterProps {
  onHumanTakeover: (() => void) | undefined;
  onReturnToSea: (() => void) | undefined;
  onOpenDetail: (() => void) | undefined;
  onAdjustPlan: (() => void) | undefined;
  onPause: (() => void) | undefined;
  isPaused: boolean;
  sendNow?: { label: string; disabled: boolean; onPress: () => void } | null | undefined;
  approve?: { label: string; onPress: () => void } | null | undefined;
  disabled: boolean;
}

/** Actions on the whole company. A missing handler hides its button. */
export const OutreachPoolCardFooter = ({
  onHumanTakeover,
  onReturnToSea,
  onOpenDetail,
  onAdjustPlan,
  onPause,
  isPaused,
  sendNow,
  approve,
  disabled,
}: OutreachPoolCardFooterProps) => (
  <footer className={styles.footer}>
    {onHumanTakeover ? (
      <Button
        tone="quiet"
        size="small"
        data-flush-left
        Icon={CircleUserRound}
        disabled={disabled}
        onClick={onHumanTakeover}
      >
        人工接管
      </Button>
    ) : null}
    {onReturnToSea ? (
      <Button
        tone="quiet"
        size="small"
        data-flush-left={!onHumanTakeover || undefined}
        Icon={ArrowLeftRight}
        className={styles.leave}
        disabled={disabled}
        onClick={onReturnToSea}
      >
        退回公海
      </Button>
    ) : null}
    {/* The empty space between the buttons; as a button it opens the details by keyboard, too. */}
    {onOpenDetail ? (
      <button
        type="button"
        className={styles.space}
        aria-label="查看详情"
        disabled={disabled}
        onClick={onOpenDetail}
      />
    ) : (
      <span className={styles.space} />
    )}
    <div className={styles.actions}>
      {onAdjustPlan ? (
        <AiGlowButton label="AI修改" variant="plain" disabled={disabled} onPress={onAdjustPlan} />
      ) : null}
      {onPause ? (
        <Button size="small" Icon={isPaused ? Play : Pause} disabled={disabled} onClick={onPause}>
          {isPaused ? '启用触达' : '暂停触达'}
        </Button>
      ) : null}
      {sendNow ? (
        <Button
          size="small"
          Icon={Send}
          className={styles.outlined}
          disabled={disabled || sendNow.disabled}
          onClick={sendNow.onPress}
        >
          {sendNow.label}
        </Button>
      ) : null}
      {approve ? (
        <Button tone="primary" size="small" Icon={Send} disabled={disabled} onClick={approve.onPress}>
          {approve.label}
        </Button>
      ) : null}
    </div>
  </footer>
);
