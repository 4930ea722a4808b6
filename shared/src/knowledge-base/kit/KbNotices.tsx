/*
 * Provides the small messages of the knowledge base: badges, strips, cards for missing content,
 * and notes and errors in dialogs. The parts hold no state; what a user can do about a message
 * comes in as an action or a retry callback. Badges take their colours from the palette in code,
 * whereas strips and state cards pass the tone to the stylesheet through `data-tone`. Messages
 * that need attention get the role `alert`, so screen readers announce them.
 */
import type { ReactNode } from 'react';
import { scrollIntoViewRef } from '@/design/controls/scroll/scroll-to-error';
import { KbButton } from './KbButton';
import { KB_ICON_SIZE, KbIcon, type KbIconName } from './KbIcon';
import styles from './kit.module.css';
import { kbToneVisual, useKbPalette, type KbTone } from './palette';

interface KbBadgeProps {
  label: string;
  tone?: KbTone;
  /**
   * Adds an empty, hidden `<i>` before the label; the stylesheet has to give it its look.
   */
  dot?: boolean;
  icon?: KbIconName;
}
/**
 * Calls the palette hook, so the badge must be rendered as a component and not called as a
 * function.
 */
export function KbBadge({ label, tone = 'neutral', dot = false, icon }: KbBadgeProps) {
  const { fg, bg } = kbToneVisual(useKbPalette(), tone);
  return (
    <span className={styles['badge']} style={{ color: fg, background: bg }}>
      {dot ? <i aria-hidden /> : null}
      {icon ? <KbIcon name={icon} size={12} /> : null}
      <span className="sw-one-line">{label}</span>
    </span>
  );
}

interface KbNoticeStripProps {
  text: string;
  /** Null shows no icon; undefined shows the default one of a warning. */
  icon?: KbIconName | null;
  action?: ReactNode;
  tone?: KbTone;
}
/**
 * Warning is the default tone and the only one with the role `alert`; other tones are not
 * announced as alerts.
 */
export function KbNoticeStrip({ text, icon, action, tone = 'warning' }: KbNoticeStripProps) {
  // Undefined with the tone warning gives "alert", undefined with neutral gives no icon, and null
  // gives none even for a warning.
  const iconName = icon === undefined && tone === 'warning' ? 'alert' : icon;
  return (
    <div className={styles['strip']} data-tone={tone} role={tone === 'warning' ? 'alert' : undefined}>
      {iconName ? <KbIcon name={iconName} /> : null}
      <p>{text}</p>
      {action}
    </div>
  );
}

interface KbStateCardProps {
  title: string;
  description?: string;
  icon?: KbIconName;
  actions?: ReactNode;
  /**
   * Without a tone, React leaves out the `data-tone` attribute.
   */
  tone?: 'default' | 'danger';
}
/** Shown in place of missing content, with the reason. */
export const KbStateCard = ({ title, description, icon = 'help', actions, tone }: KbStateCardProps) => (
  <section className={styles['state']} data-tone={tone}>
    <span className={styles['stateIcon']}>
      <KbIcon name={icon} size={KB_ICON_SIZE.lg} />
    </span>
    <h2>{title}</h2>
    {description ? <p>{description}</p> : null}
    {actions ? <div className={styles['actions']}>{actions}</div> : null}
  </section>
);

interface KbStateInlineProps {
  title: string;
  description?: string;
  action?: ReactNode;
}
/** Like `KbStateCard`, for use inside a card. */
export const KbStateInline = ({ title, description, action }: KbStateInlineProps) => (
  <div className={styles['inline']}>
    <strong>{title}</strong>
    {description ? <p>{description}</p> : null}
    {action}
  </div>
);

/** A grey note in a dialog. */
export const KbModalNote = ({ children }: { children: ReactNode }) => (
  <div className={styles['note']}>{children}</div>
);
/** An error in a dialog, with a retry button if what the dialog shows could not be read. */
export const KbModalError = ({ text, onRetry }: { text: string; onRetry?: (() => unknown) | undefined }) => (
  <div ref={scrollIntoViewRef} className={styles['error']} role="alert">
    <p>{text}</p>
    {onRetry ? <KbButton small label="重试" onPress={onRetry} /> : null}
  </div>
);
