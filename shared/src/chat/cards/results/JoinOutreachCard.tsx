import { Building2, UserRoundPlus } from 'lucide-react';
import { useState } from 'react';
import { OutreachProspectJoinModal } from '@/prospects/slots';
import { useCustomerContext } from '@/prospects/store/store';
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
  const list = useCustomerContext((state) => state.cardLists[cardId]);
  const refresh = useCustomerContext((state) => state.refreshCardList);
  const [isOpen, setOpen] = useState<boolean | null>(null);
  const phase = list?.phase ?? 'loading';
  const companies =
    phase === 'failed' ? [] : (list?.companies ?? []).filter((company) => !company.is_deleted);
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
        onPress={() => {
          setOpen(true);
          void refresh(cardId);
        }}
      />
      {isOpen === null ? null : (
        <OutreachProspectJoinModal
          visible={isOpen}
          agentId={agentId}
          companies={companies}
          loading={phase === 'loading'}
          hint={joinHint(text.title, phase, companies.length)}
          onClose={() => setOpen(false)}
        />
      )}
    </>
  );
}
