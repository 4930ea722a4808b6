import { Search } from 'lucide-react';
import type { ReactNode } from 'react';
import { classes } from '@/design/controls/style';
import { getLocalImageSource } from '@/platform/local-image';
import styles from './flow.module.css';

type FlowTone = 'neutral' | 'brand' | 'pool';

const PICTURES = {
  group: { file: 'outreach/three_people.png', width: 60, height: 24 },
  person: { file: 'outreach/woman.png', width: 24, height: 24 },
};

interface FlowPlace {
  title: string;
  caption: string;
  tone?: FlowTone;
  picture?: keyof typeof PICTURES;
  /** Said of the picture; the title when it is missing. */
  pictureLabel?: string;
}

const Words = ({ title, caption, picture, pictureLabel = title }: FlowPlace) => {
  const image = picture && PICTURES[picture];
  return (
    <>
      <strong title={title}>{title}</strong>
      {image ? (
        <img
          src={getLocalImageSource(image.file).uri}
          width={image.width}
          height={image.height}
          alt={pictureLabel}
        />
      ) : null}
      <small>{caption}</small>
    </>
  );
};

/** A place where companies are on their way to an assistant, in a picture of that way. */
export const FlowNode = ({ tone = 'neutral', ...place }: FlowPlace) => (
  <div className={classes(styles.place, styles.node)} data-tone={tone}>
    <Words {...place} />
  </div>
);

interface FlowCardProps extends FlowPlace {
  /** How many are there; nothing until that is known. */
  count: string | null;
  label: string;
  disabled?: boolean;
  onPress: () => void;
  /** Stands on the card's corner. */
  bubble?: ReactNode;
}

/** The same with the number of companies; it opens them. */
export const FlowCard = (props: FlowCardProps) => {
  const { tone = 'neutral', count, label, disabled = false, onPress, bubble, ...place } = props;
  return (
    <div className={styles.spot} data-raised={bubble ? true : undefined}>
      <button
        type="button"
        className={classes(styles.place, styles.card)}
        data-tone={tone}
        aria-label={label}
        disabled={disabled}
        onClick={onPress}
      >
        <Words {...place} />
        {count === null ? null : (
          <em>
            {count}
            <Search size={12} aria-hidden />
          </em>
        )}
      </button>
      {bubble}
    </div>
  );
};
