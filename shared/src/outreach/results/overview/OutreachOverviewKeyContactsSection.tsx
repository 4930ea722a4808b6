import { ChevronDown, ChevronUp, Lightbulb } from 'lucide-react';
import { useState } from 'react';
import { Button } from '@/design/controls/button';
import { OutreachOverviewContactCard } from './OutreachOverviewContactCard';
import styles from './contacts.module.css';
import type { OutreachOverviewKeyContacts } from './data';
import { OverviewEmptyText, OverviewSection, ReviseButton, type ReviseProps } from './OverviewSection';

export function OutreachOverviewKeyContactsSection({
  contacts: keyContacts,
  ...revise
}: ReviseProps & { contacts: OutreachOverviewKeyContacts | null | undefined }) {
  const [showsDiscarded, setShowsDiscarded] = useState(false);
  const { intro, contacts = [], discarded = [], discarded_note } = keyContacts ?? {};
  const note = discarded_note?.trim();
  return (
    <OverviewSection title="关键联系人" action={<ReviseButton {...revise} />}>
      {intro?.trim() ? (
        <p className={styles.intro}>
          <Lightbulb size={14} aria-hidden />
          {intro.trim()}
        </p>
      ) : null}
      {contacts.map((contact, rank) => (
        <OutreachOverviewContactCard {...contact} key={contact.contact_id || rank} rank={rank} />
      ))}
      {contacts.length || discarded.length ? null : <OverviewEmptyText text="暂无关键联系人" />}
      {discarded.length ? (
        <Button
          tone="quiet"
          size="small"
          data-flush-left
          className={styles.more}
          Icon={showsDiscarded ? ChevronUp : ChevronDown}
          aria-expanded={showsDiscarded}
          onClick={() => setShowsDiscarded(!showsDiscarded)}
        >
          查看未选入联系人及原因
        </Button>
      ) : note ? (
        <OverviewEmptyText text={note} />
      ) : null}
      {showsDiscarded
        ? discarded.map((contact, index) => (
            <OutreachOverviewContactCard {...contact} key={contact.contact_id || index} />
          ))
        : null}
    </OverviewSection>
  );
}
