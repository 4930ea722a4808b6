import { ChevronDown, ChevronUp, TriangleAlert } from 'lucide-react';
import { useMemo, type ReactNode } from 'react';
import { Button } from '@/design/controls/button';
import { mailToText } from '@/design/mail-html/sanitize';
import { OutreachBilingualSegments, useOutreachBilingual, type OutreachBilingual } from '../../../bilingual';
import type { OutreachEmailRecord } from '../../../model/email-record';
import { EmailRecordStatusPill } from '../../record/EmailRecordStatusPill';
import { formatEmailRecordTime } from '../../record/time';
import type { EmailSessionTimelineNode } from '../../record/timeline';
import { MailBody } from './MailBody';
import styles from './timeline.module.css';

type NodeOf<Kind> = Extract<EmailSessionTimelineNode, { kind: Kind }>;

interface BlockProps {
  title: ReactNode;
  time: string;
  control?: ReactNode;
  children: ReactNode;
}
const Block = ({ title, time, control, children }: BlockProps) => (
  <div className={styles.block}>
    <div className={styles.head}>
      <h4>{title}</h4>
      <time>{time}</time>
      {control}
    </div>
    {children}
  </div>
);

const Toggle = ({
  isOpen,
  children,
  onToggle,
}: {
  isOpen: boolean;
  children: ReactNode;
  onToggle: () => void;
}) => (
  <Button tone="quiet" size="small" data-flush-right aria-expanded={isOpen} onClick={onToggle}>
    {children}
    {isOpen ? <ChevronUp size={14} aria-hidden /> : <ChevronDown size={14} aria-hidden />}
  </Button>
);

interface SentMailProps {
  node: NodeOf<'outbound'>;
  record: OutreachEmailRecord;
  /** Whether the text of a bounced mail is visible; that of other mails always is. */
  isOpen: boolean;
  onToggle: () => void;
}
export function SentMail({ node, record, isOpen, onToggle }: SentMailProps) {
  const { body_html = '', bounced = false } = record;
  const texts = useMemo(() => [mailToText(body_html)], [body_html]);
  const bilingual = useOutreachBilingual(texts);
  return (
    <Block
      title={node.title}
      time={node.timeText}
      control={
        bounced ? (
          <Toggle isOpen={isOpen} onToggle={onToggle}>
            {isOpen ? '收起' : '展开'}
          </Toggle>
        ) : (
          <OutreachBilingualSegments bilingual={bilingual} />
        )
      }
    >
      {bounced && !isOpen ? null : (
        <MailBody source={body_html} bilingual={bilingual} index={0} empty="暂未保存发信正文" />
      )}
    </Block>
  );
}

interface FailureProps {
  title: string;
  time: string;
  reason: string;
  advice: string;
}
export const Failure = ({ title, time, reason, advice }: FailureProps) => (
  <Block
    title={
      <>
        <TriangleAlert size={14} aria-hidden />
        {title}
      </>
    }
    time={time}
  >
    <pre className={styles.reason}>{reason}</pre>
    <p className={styles.note}>{advice}</p>
  </Block>
);

interface OpeningsProps {
  node: NodeOf<'opened'>;
  isOpen: boolean;
  onToggle: () => void;
}
/** How often the customer has opened the mail, with an expandable list of the times. */
export const Openings = ({ node: { title, timeText, openEvents }, isOpen, onToggle }: OpeningsProps) => (
  <Block
    title={title}
    time={timeText && `最近 ${timeText}`}
    control={
      openEvents.length ? (
        <Toggle isOpen={isOpen} onToggle={onToggle}>
          {isOpen ? '收起记录' : `展开记录 (${openEvents.length})`}
        </Toggle>
      ) : null
    }
  >
    {isOpen && openEvents.length ? (
      <ol className={styles.opens}>
        {openEvents.map(({ at }, index) => (
          <li key={at}>
            第 {index + 1} 次打开 · {formatEmailRecordTime(at)}
          </li>
        ))}
      </ol>
    ) : null}
  </Block>
);

interface ReplyProps {
  node: NodeOf<'reply'>;
  /** HTML or text of all replies to the mail, which are translated together. */
  sources: readonly string[];
  bilingual: OutreachBilingual;
}
export const Reply = ({ node, sources, bilingual }: ReplyProps) => {
  const { title, timeText, reply, replyIndex, isUnread } = node;
  return (
    <Block
      title={
        <>
          {title}
          {sources.length > 1 ? ` · 第 ${replyIndex + 1} 封` : ''}
          {isUnread ? <EmailRecordStatusPill status="unread" label="未读回复" variant="solid" dot /> : null}
        </>
      }
      time={timeText}
      control={<OutreachBilingualSegments bilingual={bilingual} />}
    >
      <MailBody
        isForeign
        source={sources[replyIndex] ?? ''}
        bilingual={bilingual}
        index={replyIndex}
        empty="暂未同步到回信正文"
      />
      {reply.body_truncated ? <p className={styles.note}>正文较长，当前只显示前 8K 字符</p> : null}
    </Block>
  );
};
