import { ChevronDown, ChevronUp, TriangleAlert } from 'lucide-react';
import { useMemo, type ReactNode } from 'react';
import { mailToText } from '@/design/mail-html/sanitize';
import { Button } from '@/design/controls/button';
import { SegmentedControl } from '@/design/controls/segments';
import { OutreachBilingualSegments, useOutreachBilingual } from '../../../bilingual';
import type { OutreachEmailRecord } from '../../../model/email-record';
import { EmailRecordStatusPill } from '../../record/EmailRecordStatusPill';
import { getReplies } from '../../record/replies';
import { formatEmailRecordTime } from '../../record/time';
import {
  buildEmailSessionTimelineNodes,
  type EmailSessionTimelineNode,
  type TimelineOrder,
} from '../../record/timeline';
import { MailBody } from './MailBody';
import { resolveReplySource } from './reply-source';
import styles from './timeline.module.css';

const ORDERS = [
  { value: 'desc', label: '最新在前（逆序）' },
  { value: 'asc', label: '最早在前（顺序）' },
] as const;

const Toggle = ({
  isOpen,
  children,
  onPress,
}: {
  isOpen: boolean;
  children: ReactNode;
  onPress: () => void;
}) => (
  <Button tone="quiet" size="small" data-ends-row aria-expanded={isOpen} onClick={onPress}>
    {children}
    {isOpen ? <ChevronUp size={14} aria-hidden /> : <ChevronDown size={14} aria-hidden />}
  </Button>
);

interface Block {
  title: ReactNode;
  time: string;
  control?: ReactNode;
  body?: ReactNode;
}
const buildFailureBlock = (title: string, time: string, reason: string, advice: string): Block => ({
  title: (
    <>
      <TriangleAlert size={14} aria-hidden />
      {title}
    </>
  ),
  time,
  body: (
    <>
      <pre className={styles.reason}>{reason}</pre>
      <p className={styles.note}>{advice}</p>
    </>
  ),
});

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

  const { body_html = '' } = record;
  const replySources = useMemo(() => getReplies(record).map(resolveReplySource), [record]);
  const replyTexts = useMemo(() => replySources.map(mailToText), [replySources]);
  const sentText = useMemo(() => [mailToText(body_html)], [body_html]);
  const repliesBilingual = useOutreachBilingual(replyTexts);
  const sentBilingual = useOutreachBilingual(sentText);

  const buildBlock = (node: EmailSessionTimelineNode): Block => {
    const { timeText: time } = node;
    if (node.kind === 'outbound') {
      const { bounced: hasBounced = false } = record;
      return {
        title: node.title,
        time,
        control: hasBounced ? (
          <Toggle isOpen={showsBounced} onPress={() => onViewChange({ showsBounced: !showsBounced })}>
            {showsBounced ? '收起' : '展开'}
          </Toggle>
        ) : (
          <OutreachBilingualSegments bilingual={sentBilingual} />
        ),
        body:
          hasBounced && !showsBounced ? null : (
            <MailBody source={body_html} bilingual={sentBilingual} index={0} empty="暂未保存发信正文" />
          ),
      };
    }
    if (node.kind === 'failed')
      return buildFailureBlock(
        '发送失败',
        time,
        node.failureReason || '发送过程中出现异常，邮件未成功发出。',
        '可检查发信邮箱连接状态、当日额度或收件地址后重试。',
      );
    if (node.kind === 'bounced')
      return buildFailureBlock(
        '发送失败 · 退信',
        time,
        node.bounceReason || '投递失败，邮件未送达',
        '该封已暂停，不会继续向该邮箱发送。',
      );
    if (node.kind === 'opened') {
      const { openEvents } = node;
      return {
        title: node.title,
        time: time && `最近 ${time}`,
        control: openEvents.length ? (
          <Toggle isOpen={showsOpens} onPress={() => onViewChange({ showsOpens: !showsOpens })}>
            {showsOpens ? '收起记录' : `展开记录 (${openEvents.length})`}
          </Toggle>
        ) : null,
        body:
          showsOpens && openEvents.length ? (
            <ol className={styles.opens}>
              {openEvents.map(({ at }, index) => (
                <li key={at}>
                  第 {index + 1} 次打开 · {formatEmailRecordTime(at)}
                </li>
              ))}
            </ol>
          ) : null,
      };
    }
    const { reply, replyIndex, isUnread } = node;
    return {
      title: (
        <>
          {node.title}
          {replySources.length > 1 ? ` · 第 ${replyIndex + 1} 封` : ''}
          {isUnread ? <EmailRecordStatusPill status="unread" label="未读回复" variant="solid" dot /> : null}
        </>
      ),
      time,
      control: <OutreachBilingualSegments bilingual={repliesBilingual} />,
      body: (
        <>
          <MailBody
            isForeign
            source={replySources[replyIndex] ?? ''}
            bilingual={repliesBilingual}
            index={replyIndex}
            empty="暂未同步到回信正文"
          />
          {reply.body_truncated ? <p className={styles.note}>正文较长，当前只显示前 8K 字符</p> : null}
        </>
      ),
    };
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
        {nodes.map((node) => {
          const { title, time, control, body } = buildBlock(node);
          const isUnread = node.kind === 'reply' && node.isUnread;
          return (
            <li key={node.id} data-kind={node.kind} data-unread={isUnread || undefined}>
              <div className={styles.block}>
                <div className={styles.head}>
                  <h4>{title}</h4>
                  <time>{time}</time>
                  {control}
                </div>
                {body}
              </div>
            </li>
          );
        })}
      </ol>
    </section>
  );
}
