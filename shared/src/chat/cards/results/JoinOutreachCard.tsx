import { Building2, UserRoundPlus } from 'lucide-react';
import { useState } from 'react';
import { loadedData, useReading } from '@/core/reading';
import { fetchAllProspectCompanies } from '@/prospects/data/pages';
import { OutreachProspectJoinModal } from '@/prospects/shared-parts';
import type { CardText } from './card-texts';
import { CardFrame } from './CardFrame';
import styles from './cards.module.css';

/** @param count undefined while the companies are loading */
function joinHint(title: string, hasFailed: boolean, count: number | undefined): string {
  if (hasFailed) return `「${title}」里的潜客加载失败，请重试。`;
  const found = count === undefined ? '' : `这张「${title}」里找到 ${count} 家潜客，`;
  return `${found}选择要加入触达池的公司（默认全选）。加入后会按当前触达助手配置立即启动触达计划。`;
}

interface Props {
  cardId: number;
  agentId: number;
  text: CardText;
}

/** Card of a prospect list in an outreach assistant's chat: opens a dialog to add its companies to the pool. */
export function JoinOutreachCard({ cardId, agentId, text }: Props) {
  const [isOpen, setOpen] = useState(false);
  const reading = useReading(
    isOpen ? ['companies-of-card', cardId] : null,
    (signal) => fetchAllProspectCompanies({ chat_card_id: cardId, lifecycle: 'active' }, { signal }),
    { discardOnClose: true },
  );
  const { isLoading, failure, retry } = reading;
  const companies = failure ? undefined : loadedData(reading);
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
      {isOpen ? (
        <OutreachProspectJoinModal
          agentId={agentId}
          companies={companies ?? []}
          loading={isLoading}
          onRetry={failure ? retry : undefined}
          hint={joinHint(text.title, failure !== null, companies?.length)}
          onClose={() => setOpen(false)}
        />
      ) : null}
    </>
  );
}
