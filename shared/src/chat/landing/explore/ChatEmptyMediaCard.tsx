import styles from './cards.module.css';
import type { ExploreMediaCard } from './records';

/** Card of an activity or an article; opens its web page. */
export function ChatEmptyMediaCard({ item, onPress }: { item: ExploreMediaCard; onPress(): void }) {
  const { kind, tagLabel, imageUrl, title, description, participantCount, deadlineText } = item;
  const hasFigures = kind === 'activity' && (participantCount !== undefined || deadlineText);
  return (
    <button type="button" className={styles.card} data-layout="wide" onClick={onPress}>
      {imageUrl ? <img className={styles.cover} src={imageUrl} alt="" loading="lazy" /> : null}
      <span className={styles.tag} data-kind={kind}>
        {tagLabel}
      </span>
      <span className={styles.band}>
        <strong>{title}</strong>
        {description ? <span className={styles.line}>{description}</span> : null}
        {hasFigures ? (
          <span className={styles.figures}>
            {participantCount === undefined ? null : <b>{participantCount} 人参与</b>}
            {deadlineText ? <span>{deadlineText}</span> : null}
          </span>
        ) : null}
      </span>
    </button>
  );
}
