import { useMemo } from 'react';
import { mailToText } from '@/design/mail-html/sanitize';
import { SegmentedControl } from '@/design/controls/segments';
import { useOutreachBilingual } from '../../../bilingual';
import type { OutreachEmailRecord } from '../../../model/email-record';
import { getReplies } from '../../record/replies';
import {
  buildEmailSessionTimelineNodes,
  type EmailSessionTimelineNode,
  type TimelineOrder,
} from '../../record/timeline';
import { resolveReplySource } from './reply-source';
import { Failure, Openings, Reply, SentMail } from './timeline-nodes';
import styles from './timeline.module.css';

const ORDERS = [
  { value: 'desc', label: '最新在前（逆序）' },
  { value: 'asc', label: '最早在前（顺序）' },
] as const;

interface TimelineView {
  order: TimelineOrder;
  /** Whether the list of openings is expanded. */
  showsOpens: boolean;
  /** Whether the text of a bounced mail is expanded. */
  showsBounced: boolean;
}
export const DEFAULT_VIEW: TimelineView = { order: 'desc', showsOpens: false, showsBounced: true };

interface TimelineProps {
  record: OutreachEmailRecord;
  view: TimelineView;
  onViewChange: (change: Partial<TimelineView>) => void;
}

/** The timeline of a mail, including the texts of mail and replies. */
export function Timeline({ record, view, onViewChange }: TimelineProps) {
  const { order, showsOpens, showsBounced } = view;
  const nodes = useMemo(() => buildEmailSessionTimelineNodes(record, order), [record, order]);
  const replySources = useMemo(() => getReplies(record).map(resolveReplySource), [record]);
  const replyTexts = useMemo(() => replySources.map(mailToText), [replySources]);
  const repliesBilingual = useOutreachBilingual(replyTexts);

  const renderNode = (node: EmailSessionTimelineNode) => {
    switch (node.kind) {
      case 'outbound':
        return (
          <SentMail
            node={node}
            record={record}
            isOpen={showsBounced}
            onToggle={() => onViewChange({ showsBounced: !showsBounced })}
          />
        );
      case 'failed':
        return (
          <Failure
            title="发送失败"
            time={node.timeText}
            reason={node.failureReason || '发送过程中出现异常，邮件未成功发出。'}
            advice="可检查发信邮箱连接状态、当日额度或收件地址后重试。"
          />
        );
      case 'bounced':
        return (
          <Failure
            title="发送失败 · 退信"
            time={node.timeText}
            reason={node.bounceReason || '投递失败，邮件未送达'}
            advice="该封已暂停，不会继续向该邮箱发送。"
          />
        );
      case 'opened':
        return (
          <Openings
            node={node}
            isOpen={showsOpens}
            onToggle={() => onViewChange({ showsOpens: !showsOpens })}
          />
        );
      case 'reply':
        return <Reply node={node} sources={replySources} bilingual={repliesBilingual} />;
    }
  };
  return (
    <section aria-label="发信过程与往来时间线">
      <div className={styles.bar}>
        <h3>
          发信过程与往来时间线<small>共 {nodes.length} 个节点</small>
        </h3>
        <SegmentedControl
          label="时间线顺序"
          size="small"
          segments={ORDERS}
          value={order}
          onChange={(next) => onViewChange({ order: next })}
        />
      </div>
      <ol className={styles.timeline}>
        {nodes.map((node) => (
          <li
            key={node.id}
            data-kind={node.kind}
            data-unread={(node.kind === 'reply' && node.isUnread) || undefined}
          >
            {renderNode(node)}
          </li>
        ))}
      </ol>
    </section>
  );
}
