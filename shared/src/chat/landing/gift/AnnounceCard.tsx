import { X } from 'lucide-react';
import type { ReactNode } from 'react';
import { Button } from '@/design/controls/button';
import { GeneralPressable } from '@/design/controls/pressable';
import { getLocalImageSource } from '@/platform/local-image';
import styles from './announce-card.module.css';

/** Width of the card and of its dialog, in px. */
export const MEMBER_GIFT_CARD_WIDTH = 480;

interface AnnounceCardProps {
  coverImageName: string;
  coverPosition?: 'center' | 'bottom';
  title: string;
  /** Never changes. */
  descriptionLines: readonly ReactNode[];
  primaryLabel: string;
  onPrimary: () => void;
  onClose: () => void;
}

/** Announcement with a cover image and one button. */
export function MemberGiftAnnounceCard(props: AnnounceCardProps) {
  const {
    coverImageName,
    coverPosition = 'center',
    title,
    descriptionLines,
    primaryLabel,
    onPrimary,
    onClose,
  } = props;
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
        <p key={index} className={styles.line}>
          {line}
        </p>
      ))}
      <Button tone="primary" className={styles.action} onClick={onPrimary}>
        {primaryLabel}
      </Button>
      <GeneralPressable className={styles.close} accessibilityLabel="关闭" onPress={() => onClose()}>
        <X size={16} aria-hidden />
      </GeneralPressable>
    </article>
  );
}
