import { MessageSquarePlus, Users } from 'lucide-react';
import { useState } from 'react';
import { useStore } from 'zustand';
import { Button } from '@/design/controls/button';
import { showGlobalErrorNotice } from '@/design/theme';
import type { ProspectCompany } from '@/prospects/data/company';
import { fetchAllProspectCompanies } from '@/prospects/data/pages';
import { OutreachProspectJoinModal } from '@/prospects/shared-parts';
import { activeCompanies } from '@/prospects/store/by-id';
import { toValidIds } from '../../enrolment/valid-ids';
import styles from './chat.module.css';
import { joinedBatches, markAcquireBatchJoined } from './joined-batches';
import type { OutreachAcquireJoinCardProps } from './props';

/** Offers to add the companies found by a search to the assistant's pool. */
export function OutreachAcquireJoinCard(props: OutreachAcquireJoinCardProps) {
  const { companies, agentId, batchKey, readOnly = false } = props;
  const joinedCount = useStore(joinedBatches, (counts) => counts.get(batchKey));
  const [isOpen, setOpen] = useState(false);
  /** Null while loading. */
  const [found, setFound] = useState<readonly ProspectCompany[] | null>(null);
  const ids = toValidIds(companies.map(({ id }) => id));
  if (readOnly || !agentId || !ids.length) return null;
  if (joinedCount !== undefined)
    return (
      <p className={styles.joined}>
        {joinedCount < ids.length
          ? `这一批 ${ids.length} 家中有 ${joinedCount} 家已加入触达池，其余可在左侧「手动补池」中添加。`
          : '这一批已加入触达池，可在左侧触达池查看进度。'}
      </p>
    );

  const open = async () => {
    setOpen(true);
    setFound(null);
    const response = await fetchAllProspectCompanies({ company_basic_ids: ids });
    if (response.error === undefined) return setFound(activeCompanies(response.data));
    // An empty list would suggest that there are no companies to add.
    setOpen(false);
    showGlobalErrorNotice(response, { fallback: '潜客加载失败，请重试' });
  };
  return (
    <div className={styles.joinOffer}>
      <p>
        <Users size={16} aria-hidden />
        刚获客的 {ids.length} 家可以直接加入触达池
      </p>
      <Button size="small" Icon={MessageSquarePlus} disabled={isOpen} onClick={() => void open()}>
        把刚获客的 {ids.length} 家加入触达池
      </Button>
      <OutreachProspectJoinModal
        visible={isOpen}
        agentId={agentId}
        companies={found ?? []}
        loading={found === null}
        hint={`只列出本次刚获客的 ${ids.length} 家，选择要加入的公司（默认全选）。加入后会按当前助手配置立即启动触达计划。`}
        onClose={() => setOpen(false)}
        onJoined={(started) => markAcquireBatchJoined(batchKey, started.length)}
      />
    </div>
  );
}
