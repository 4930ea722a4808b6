/*
 * Shows a rating question with two buttons and hides itself as soon as the report has a feedback
 * type. A press reports the rating through onRated before the request is sent, so the parent's
 * changed meta hides the bar at once.
 */
import { ThumbsDown, ThumbsUp } from 'lucide-react';
import { useState } from 'react';
import { Button } from '@/design/controls/button';
import { rateReport, type Rating, type ReportMeta } from './read-report-file';
import styles from './report.module.css';

interface RatingBarProps {
  meta: ReportMeta;
  /** Null reverts the rating. */
  onRated: (rating: Rating | null) => void;
}
/** Asks for a rating until one is given. */
export function RatingBar({ meta, onRated }: RatingBarProps) {
  const [hasFailed, setFailed] = useState(false);
  // Must stay below the hook. The failure flag survives while nothing is rendered, so the bar can
  // come back with the failure text.
  if (meta.feedbackType) return null;
  const rate = async (type: Rating) => {
    onRated(type);
    const { error } = await rateReport(meta.id, type);
    setFailed(error !== undefined);
    if (error !== undefined) onRated(null);
  };
  return (
    <div className={styles['rating']} role="group" aria-label="评价报告">
      <span role={hasFailed ? 'alert' : undefined}>
        {hasFailed ? '反馈提交失败，请稍后再试' : '觉得报告还不错？或者有什么建议或意见？'}
      </span>
      <Button size="small" Icon={ThumbsUp} onClick={() => void rate('LIKE')}>
        赞
      </Button>
      <Button size="small" Icon={ThumbsDown} onClick={() => void rate('DISLIKE')}>
        踩
      </Button>
    </div>
  );
}
