import { Building2, UserRoundPlus } from 'lucide-react';
import { useState } from 'react';
import { useReading } from '@/core/reading';
import { fetchAllProspectCompanies } from '@/prospects/data/pages';
import { OutreachProspectJoinModal } from '@/prospects/shared-parts';
import type { CardText } from './card-texts';
import { CardFrame } from './CardFrame';
import styles from './cards.module.css';
import { joinHint } from './join-hint';

interface Props {
  cardId: number;
  agentId: number;
  text: CardText;
}

/** In an outreach assistant's chat a list of prospects is there to be written to. */
export function JoinOutreachCard({ cardId, agentId, text }: Props) {
  const [isOpen, setOpen] = useState<boolean | null>(null);
  const { data, isLoading, failure } = useReading(
    isOpen ? ['companies-of-card', cardId] : null,
    (signal) => fetchAllProspectCompanies({ chat_card_id: cardId, lifecycle: 'active' }, { signal }),
    { keepPreviousData: true, discardOnClose: true },
  );
  const companies = failure ? [] : (data ?? []);
  return (
    <>
      <CardFrame
        kind="prospects"
        icon={Building2}
        text={text}
        badge={
          <span className={styles.badge}>
            <UserRoundPlus size={14} aria-hidden />
            选择潜客加入触达池
          </span>
        }
        onPress={() => setOpen(true)}
      />
      {isOpen === null ? null : (
        <OutreachProspectJoinModal
          visible={isOpen}
          agentId={agentId}
          companies={companies}
          loading={isLoading}
          hint={joinHint(text.title, failure !== null, companies.length)}
          onClose={() => setOpen(false)}
        />
      )}
    </>
  );
}
