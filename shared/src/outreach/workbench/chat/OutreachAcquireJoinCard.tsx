import { MessageSquarePlus, Users } from 'lucide-react';
import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { loadedData, useReading } from '@/core/reading';
import { Button } from '@/design/controls/button';
import { showGlobalErrorNotice } from '@/design/theme';
import type { ProspectCompany } from '@/prospects/data/company';
import { fetchAllProspectCompanies } from '@/prospects/data/pages';
import { OutreachProspectJoinModal } from '@/prospects/shared-parts';
import { activeCompanies } from '@/prospects/store/company-lists';
import { toValidIds } from '../../enrolment/valid-ids';
import styles from './chat.module.css';
import { joinedBatches, markAcquireBatchJoined } from './joined-batches';
import type { OutreachAcquireJoinCardProps } from './props';

const NONE: readonly ProspectCompany[] = [];

/** Offers to add the companies found by a search to the assistant's pool. */
export function OutreachAcquireJoinCard(props: OutreachAcquireJoinCardProps) {
  const { companies, agentId, batchKey, readOnly } = props;
  const joinedCount = useStore(joinedBatches, (counts) => counts.get(batchKey));
  const [isOpen, setOpen] = useState(false);
  const ids = toValidIds(companies.map(({ id }) => id));
  const reading = useReading(
    isOpen ? ['companies to join', ...ids] : null,
    (signal) => fetchAllProspectCompanies({ company_basic_ids: ids }, { signal }),
    { discardOnClose: true },
  );
  const { failure } = reading;
  const found = loadedData(reading);
  const hasFailed = failure !== null && !found;
  useEffect(() => {
    if (!hasFailed) return;
    // An empty list would suggest that there are no companies to add.
    setOpen(false);
    showGlobalErrorNotice(failure, { fallback: '潜客加载失败，请重试', onRetry: () => setOpen(true) });
  }, [hasFailed, failure]);
  if (readOnly || !agentId || !ids.length) return null;
  if (joinedCount !== undefined)
    return (
      <p className={styles.joined}>
        {joinedCount < ids.length
          ? `这一批 ${ids.length} 家中有 ${joinedCount} 家已加入触达池，其余可在左侧「手动补池」中添加。`
          : '这一批已加入触达池，可在左侧触达池查看进度。'}
      </p>
    );

  return (
    <div className={styles.joinOffer}>
      <p>
        <Users size={16} aria-hidden />
        刚获客的 {ids.length} 家可以直接加入触达池
      </p>
      <Button size="small" Icon={MessageSquarePlus} disabled={isOpen} onClick={() => setOpen(true)}>
        把刚获客的 {ids.length} 家加入触达池
      </Button>
      {isOpen ? (
        <OutreachProspectJoinModal
          agentId={agentId}
          companies={found ? activeCompanies(found) : NONE}
          loading={!found}
          hint={`只列出本次刚获客的 ${ids.length} 家，选择要加入的公司（默认全选）。加入后会按当前助手配置立即启动触达计划。`}
          onClose={() => setOpen(false)}
          onJoined={(started) => markAcquireBatchJoined(batchKey, started.length)}
        />
      ) : null}
    </div>
  );
}
