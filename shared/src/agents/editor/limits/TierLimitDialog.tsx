import { ArrowRight, Crown } from 'lucide-react';
import { Button } from '@/design/controls/button';
import { GeneralModal } from '@/design/controls/modal';
import type { TierLimitModalContent } from '../../model/tier-limits';
import { getTierCardAccent, isStandardTier } from './tier-card-accent';
import styles from './limits.module.css';

interface Props {
  visible: boolean;
  title: string;
  width: number;
  /** The requested or used number, and the membership's limit. */
  usage: { name: string; value: number; limitName: string; limit: number };
  content: TierLimitModalContent;
  /** The benefit of the next tier, shown after its name. */
  unlocks: string;
  /** The label of the number on each card. */
  cardName: string;
  /** Uses the standard tier's blue when that tier is offered. */
  inTierColor?: boolean;
  onClose: () => void;
  onUpgrade: () => void;
}

/** Shows a reached limit of the membership and offers the next tier. */
export function TierLimitDialog(props: Props) {
  const { visible, title, width, usage, content, unlocks, cardName, inTierColor, onClose, onUpgrade } = props;
  // Members of the highest tiers are offered no upgrade.
  const isUpgrade = content.variant === 'upgrade';
  const isBlue = inTierColor && isUpgrade && isStandardTier(content.upgradeTargetLabel);
  return (
    <GeneralModal
      visible={visible}
      onClose={onClose}
      accessibilityLabel={title}
      glass
      width={width}
      maxWidth="92%"
      contentPadding={0}
      showButton={false}
      formContent={
        <div className={styles.limit} data-blue={isBlue || undefined}>
          <h2>{title}</h2>
          <p>
            {usage.name} <b>{usage.value}</b> / {usage.limitName} {usage.limit}
          </p>
          {isUpgrade ? (
            <>
              <p>
                升级到 <em>{content.upgradeTargetLabel}</em> {unlocks}
              </p>
              <div className={styles.cards}>
                {[content.leftCard, content.rightCard].map((card) => {
                  const accent = getTierCardAccent(card);
                  return (
                    <div key={card.variant} className={styles.card}>
                      <span style={{ background: accent.badge, color: accent.text }}>{card.label}</span>
                      <small>{cardName}</small>
                      <b style={{ color: accent.limit }}>{card.limit}</b>
                    </div>
                  );
                })}
                <ArrowRight size={20} aria-hidden />
              </div>
              <div className={styles.buttons}>
                <Button tone="quiet" onClick={onClose}>
                  狠心放弃
                </Button>
                <Button tone="primary" className={styles.upgrade} onClick={onUpgrade}>
                  立即升级
                  <Crown size={16} aria-hidden />
                </Button>
              </div>
            </>
          ) : (
            <Button tone="primary" onClick={onClose}>
              知道了
            </Button>
          )}
        </div>
      }
    />
  );
}
