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

interface FlowNodeProps {
  title: string;
  caption: string;
  tone?: FlowTone;
  picture?: keyof typeof PICTURES;
}

const NodeContent = ({ title, caption, picture }: FlowNodeProps) => {
  const image = picture && PICTURES[picture];
  return (
    <>
      <strong title={title}>{title}</strong>
      {image ? (
        <img
          src={getLocalImageSource(image.file).uri}
          width={image.width}
          height={image.height}
          alt={title}
        />
      ) : null}
      <small>{caption}</small>
    </>
  );
};

/** One stage in the diagram of how companies reach an assistant. */
export const FlowNode = ({ tone = 'neutral', ...content }: FlowNodeProps) => (
  <div className={classes(styles.stage, styles.node)} data-tone={tone}>
    <NodeContent {...content} />
  </div>
);

interface FlowCardProps extends FlowNodeProps {
  /** The number of companies with its unit; null while unknown. */
  count: string | null;
  label: string;
  disabled?: boolean;
  onPress: () => void;
  /** Rendered at the card's corner. */
  bubble?: ReactNode;
}

/** A stage with its number of companies; a click opens their list. */
export const FlowCard = (props: FlowCardProps) => {
  const { tone = 'neutral', count, label, disabled = false, onPress, bubble, ...content } = props;
  return (
    <div className={styles.stageWithBubble} data-raised={bubble ? true : undefined}>
      <button
        type="button"
        className={classes(styles.stage, styles.card)}
        data-tone={tone}
        aria-label={label}
        disabled={disabled}
        onClick={onPress}
      >
        <NodeContent {...content} />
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
