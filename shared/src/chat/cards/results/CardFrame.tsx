import { ArrowUpRight, type LucideIcon } from 'lucide-react';
import { GeneralPressable } from '@/design/controls/pressable';
import { useIsPhone } from '@/design/theme';
import { RightTopCircle } from '@/design/icons';
import { getLocalImageSource } from '@/platform/local-image';
import type { ChatCardSidebarTab } from '../panel/tabs';
import type { CardText } from './card-texts';
import styles from './cards.module.css';

interface CardFrameProps {
  kind: ChatCardSidebarTab['kind'];
  /** An icon component, or the path of an image. */
  icon: LucideIcon | string;
  text: CardText;
  /** True while the card's report is open beside the chat. */
  isOpen?: boolean;
  /** Replaces the arrow. */
  badge?: React.ReactNode;
  /** Label of the action; only shown on phones. */
  phoneActionLabel?: string;
  onPress(): void;
}

/** Layout shared by all result cards. */
export function CardFrame(props: CardFrameProps) {
  const { kind, icon: Icon, isOpen = false, badge, phoneActionLabel, onPress } = props;
  const { title, status, state, details } = props.text;
  const onPhone = useIsPhone();
  return (
    <GeneralPressable
      className={styles.card}
      hoverType="shadow"
      webDomProps={{
        'data-kind': kind,
        'data-open': isOpen || undefined,
        'data-phone': onPhone || undefined,
      }}
      onPress={onPress}
    >
      <span className={styles.words}>
        <span className={styles.head}>
          {typeof Icon === 'string' ? (
            <img src={getLocalImageSource(Icon).uri} width={20} height={20} alt="" />
          ) : (
            <Icon className={styles.icon} size={20} strokeWidth={1.8} aria-hidden />
          )}
          <span className={styles.title} title={title}>
            {title}
          </span>
          {onPhone && phoneActionLabel ? (
            <span className={styles.invitation}>
              <ArrowUpRight size={14} aria-hidden />
              {phoneActionLabel}
            </span>
          ) : null}
        </span>
        <span className={styles.meta}>
          {status ? (
            <span className={styles.status} data-state={state}>
              {status}
            </span>
          ) : null}
          {details.filter(Boolean).map((detail) => (
            <span key={detail}>{detail}</span>
          ))}
        </span>
      </span>
      {badge ?? (onPhone ? null : <RightTopCircle className={styles.arrow} color="currentColor" />)}
    </GeneralPressable>
  );
}
