import { useEffect, useId, useState, type CSSProperties, type RefObject } from 'react';
import { Button } from '@/design/controls/button';
import { OverlayPortal, useDialog } from '@/design/overlay';
import { useAutoPopupSlot } from '@/routing/navigation-ui';
import { SMART_FILL_HELP } from './help';
import styles from './smart-fill.module.css';

const BEGINS_AFTER_MS = 300;
const MARGIN = 6;

/** Shows somebody who has no agent yet where the form fills itself, once nothing else has opened by itself. */
export function SmartFillTour({ card }: { card: RefObject<HTMLElement | null> }) {
  const [isOver, setOver] = useState(false);
  const [place, setPlace] = useState<DOMRect | null>(null);
  const isItsTurn = useAutoPopupSlot('walkit', !isOver);
  useEffect(() => {
    if (!isItsTurn) return;
    const measure = () => setPlace(card.current?.getBoundingClientRect() ?? null);
    const timer = setTimeout(() => {
      card.current?.scrollIntoView({ block: 'center' });
      measure();
    }, BEGINS_AFTER_MS);
    window.addEventListener('resize', measure);
    return () => {
      clearTimeout(timer);
      window.removeEventListener('resize', measure);
    };
  }, [card, isItsTurn]);
  return isItsTurn && place ? (
    <OverlayPortal layer="modal" fades>
      <Step place={place} onEnd={() => setOver(true)} />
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
      <div
        {...dialog}
        className={styles.step}
        style={{ left: place.left, top: `min(${place.bottom + 2 * MARGIN}px, 100vh - 184px)` }}
      >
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
