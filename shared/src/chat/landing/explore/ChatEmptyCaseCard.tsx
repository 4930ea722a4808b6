import { ArrowUpRight, Copy } from 'lucide-react';
import styles from './cards.module.css';
import type { ExploreCaseCard } from './records';

interface Props {
  item: ExploreCaseCard;
  isMobile: boolean;
  onPress(): void;
  onReuse(): void;
  onViewCase(): void;
}

/** Card of an example chat that the user can open or repeat. With a cover image the text is over it. */
export function ChatEmptyCaseCard({ item, isMobile, onPress, onReuse, onViewCase }: Props) {
  const { layout, tag, title, description, highlights = [], imageUrl } = item;
  const chips = highlights.length ? (
    <ul className={styles.chips}>
      {highlights.map((text, index) => (
        // Texts are not unique.
        <li key={index}>{text}</li>
      ))}
    </ul>
  ) : null;
  const kind = (
    <span className={styles.tag} data-kind={tag.kind}>
      {tag.label}
    </span>
  );
  return (
    <article className={styles.card} data-layout={layout} data-phone={isMobile || undefined}>
      {layout === 'wide' ? (
        <>
          <img className={styles.cover} src={imageUrl} alt="" loading="lazy" />
          {kind}
          <div className={styles.band}>
            <h3>{title}</h3>
            {chips}
          </div>
        </>
      ) : (
        <>
          <header className={styles.head}>
            {kind}
            <h3>{title}</h3>
          </header>
          <p className={styles.words}>{description}</p>
          <div className={styles.room}>{chips}</div>
        </>
      )}
      <button type="button" className={styles.whole} aria-label={title} onClick={onPress} />
      <div className={styles.actions}>
        <button type="button" onClick={onReuse}>
          <Copy size={14} aria-hidden />
          做同款
        </button>
        <button type="button" onClick={onViewCase}>
          <ArrowUpRight size={14} aria-hidden />
          查看案例
        </button>
      </div>
    </article>
  );
}
