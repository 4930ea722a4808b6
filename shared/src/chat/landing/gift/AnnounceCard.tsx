import { X } from 'lucide-react';
import type { ReactNode } from 'react';
import { Button } from '@/design/controls/button';
import { GeneralPressable } from '@/design/controls/pressable';
import { getLocalImageSource } from '@/platform/local-image';
import styles from './announce-card.module.css';

/** Width of the card and of its dialog, in px. */
export const MEMBER_GIFT_CARD_WIDTH = 480;

interface MemberGiftAnnounceCardProps {
  onPrimary: () => void;
  /** If omitted, the card has no close button. */
  onClose?: (() => void) | undefined;
  coverImageName?: string;
  coverPosition?: 'center' | 'bottom';
  title?: string;
  descriptionLines?: ReactNode[];
  primaryLabel?: string;
}

const GIFT_LINES = [
  '让数字员工替你排计划、自动跟进，只把有意向的客户交到你手上。',
  <>
    🎉 诚邀您参与功能内测：截止至<strong>10月23日 23:59</strong>，「智能触达」功能限时
    <strong>免费开放</strong>。
  </>,
];

/** Announcement card with a cover image and one button. The default texts are those of the member gift. */
export function MemberGiftAnnounceCard({
  onPrimary,
  onClose,
  coverImageName = 'credit/member_gift_cover.png',
  coverPosition = 'center',
  title = '告别手动跟进，让数字员工替你干活',
  descriptionLines = GIFT_LINES,
  primaryLabel = '立刻开启数字员工',
}: MemberGiftAnnounceCardProps) {
  return (
    <article className={styles.card}>
      <img
        className={styles.cover}
        src={getLocalImageSource(coverImageName).uri}
        alt=""
        style={{ objectPosition: coverPosition }}
      />
      <h2 className={styles.title}>{title}</h2>
      {descriptionLines.map((line, index) => (
        // The lines are constant, so the index is a stable key.
        <p key={index} className={styles.line}>
          {line}
        </p>
      ))}
      <Button tone="primary" className={styles.action} onClick={onPrimary}>
        {primaryLabel}
      </Button>
      {onClose ? (
        <GeneralPressable className={styles.close} accessibilityLabel="关闭" onPress={() => onClose()}>
          <X size={16} aria-hidden />
        </GeneralPressable>
      ) : null}
    </article>
  );
}
