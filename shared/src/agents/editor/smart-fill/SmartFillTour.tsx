import { useEffect, useId, useState, type CSSProperties, type RefObject } from 'react';
import { Button } from '@/design/controls/button';
import { OverlayPortal, useDialog } from '@/design/overlay';
import { SMART_FILL_HELP } from './help';
import styles from './smart-fill.module.css';

const BEGINS_AFTER_MS = 300;
const MARGIN = 6;

/** Shows somebody who has no agent yet where the form fills itself. */
export function SmartFillTour({ card }: { card: RefObject<HTMLElement | null> }) {
  const [place, setPlace] = useState<DOMRect | null>(null);
  useEffect(() => {
    const timer = setTimeout(() => {
      card.current?.scrollIntoView({ block: 'center' });
      setPlace(card.current?.getBoundingClientRect() ?? null);
    }, BEGINS_AFTER_MS);
    return () => clearTimeout(timer);
  }, [card]);
  useEffect(() => {
    if (!place) return;
    const follow = () => setPlace(card.current?.getBoundingClientRect() ?? null);
    window.addEventListener('resize', follow);
    return () => window.removeEventListener('resize', follow);
  }, [card, place]);
  return place ? (
    <OverlayPortal layer="modal" fades>
      <Step place={place} onEnd={() => setPlace(null)} />
    </OverlayPortal>
  ) : null;
}

function Step({ place, onEnd }: { place: DOMRect; onEnd: () => void }) {
  const titleId = useId();
  const dialog = useDialog({ titleId, onDismiss: onEnd });
  const box: CSSProperties = {
    left: place.left - MARGIN,
    top: place.top - MARGIN,
    width: place.width + 2 * MARGIN,
    height: place.height + 2 * MARGIN,
  };
  return (
    <div className={styles.tour}>
      <div className={styles.spot} style={box} />
      <div {...dialog} className={styles.step} style={{ left: place.left, top: place.bottom + 2 * MARGIN }}>
        <h2 id={titleId}>自动填写</h2>
        <p>{SMART_FILL_HELP}</p>
        <div>
          <Button tone="quiet" size="small" onClick={onEnd}>
            跳过
          </Button>
          <Button tone="primary" size="small" onClick={onEnd}>
            知道了
          </Button>
        </div>
      </div>
    </div>
  );
}
