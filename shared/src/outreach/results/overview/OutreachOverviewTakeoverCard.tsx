import { ArrowRight, Copy } from 'lucide-react';
import { Button } from '@/design/controls/button';
import type { OutreachOverviewTakeover } from './data';
import styles from './takeover.module.css';

/** "Anna Weber（采购经理） 回复了第 2 封 · 12-23 09:30" */
export function takeoverLine(card: OutreachOverviewTakeover): string {
  const name = card.contact_name?.trim();
  const title = card.contact_title?.trim();
  const mailLabel = card.sequence_label?.trim();
  const contact = name && title ? `${name}（${title}）` : name;
  let reply = '收到客户回复';
  if (contact) reply = `${contact} 回复${mailLabel ? `了${mailLabel}` : ''}`;
  else if (mailLabel) reply = `客户回复了${mailLabel}`;
  return [reply, card.received_local_label?.trim()].filter(Boolean).join(' · ');
}

interface TakeoverCardProps {
  card: OutreachOverviewTakeover | null | undefined;
  /** Missing if the user may only view the company. */
  onTakeover?: (() => void) | undefined;
  onCopyEmail: (address: string) => void;
  /** Missing if 发信记录 is disabled for the user. */
  onOpenEmailRecords?: (() => void) | undefined;
}

/** Shows a customer's reply and offers to take the company over. */
export function OutreachOverviewTakeoverCard(props: TakeoverCardProps) {
  const { card, onTakeover, onCopyEmail, onOpenEmailRecords } = props;
  if (!card) return null;
  const { reply_text: reply, reply_translation: translation, email_thread_count: count = 0 } = card;
  const address = card.contact_email?.trim();
  return (
    <section className={styles.card} aria-label={card.title ?? '客户已回复'}>
      <header>
        <h3>{card.title}</h3>
        {card.intent_label ? <em>{card.intent_label}</em> : null}
      </header>
      <p className={styles.meta}>{takeoverLine(card)}</p>
      {reply || translation ? (
        <blockquote>
          {reply ? <p className={styles.reply}>“{reply}”</p> : null}
          {translation ? <p className={styles.translation}>译：{translation}</p> : null}
        </blockquote>
      ) : null}
      {card.requirements?.length ? (
        <div className={styles.requirements}>
          <b>需求要点</b>
          {card.requirements.map((need, index) => (
            // Texts are not unique.
            <span key={index}>{need}</span>
          ))}
        </div>
      ) : null}
      <div className={styles.actions}>
        {card.can_takeover && onTakeover ? (
          <Button size="small" tone="primary" onClick={onTakeover}>
            人工接管
          </Button>
        ) : null}
        {address ? (
          <Button size="small" Icon={Copy} onClick={() => onCopyEmail(address)}>
            复制客户邮箱
          </Button>
        ) : null}
        {onOpenEmailRecords ? (
          <Button size="small" tone="quiet" onClick={onOpenEmailRecords}>
            查看往来邮件{count ? `（${count}）` : ''}
            <ArrowRight size={14} aria-hidden />
          </Button>
        ) : null}
      </div>
      <p className={styles.foot}>
        确认后停止后续自动发信，并把这家公司交给你跟进。回复请在自己的邮箱完成，产品内不代发。
      </p>
    </section>
  );
}
