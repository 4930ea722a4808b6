import { useEffect, useId, useState, type CSSProperties, type RefObject } from 'react';
import { Button } from '@/design/controls/button';
import { OverlayPortal, useDialog } from '@/design/overlay';
import { useAutoPopupSlot } from '@/routing/navigation-ui';
import { SMART_FILL_HELP } from './help';
import styles from './smart-fill.module.css';

const START_DELAY_MS = 300;
const MARGIN = 6;
/** Height kept free for the step if the card is at the bottom of the window. */
const STEP_SPACE = 184;

/** Highlights the smart fill each time the form opens. Waits until no other automatic dialog is open. */
export function SmartFillTour({ card }: { card: RefObject<HTMLElement | null> }) {
  const [isFinished, setFinished] = useState(false);
  const [cardRect, setCardRect] = useState<DOMRect | null>(null);
  const canShow = useAutoPopupSlot('walkit', !isFinished);
  useEffect(() => {
    if (!canShow) return;
    const measure = () => setCardRect(card.current?.getBoundingClientRect() ?? null);
    const timer = setTimeout(() => {
      card.current?.scrollIntoView({ block: 'center' });
      measure();
    }, START_DELAY_MS);
    window.addEventListener('resize', measure);
    return () => {
      clearTimeout(timer);
      window.removeEventListener('resize', measure);
    };
  }, [card, canShow]);
  return canShow && cardRect ? (
    <OverlayPortal layer="modal" fades>
      <Step cardRect={cardRect} onClose={() => setFinished(true)} />
    </OverlayPortal>
  ) : null;
}

function Step({ cardRect, onClose }: { cardRect: DOMRect; onClose: () => void }) {
  const titleId = useId();
  const dialog = useDialog({ titleId, onDismiss: onClose });
  const box: CSSProperties = {
    left: cardRect.left - MARGIN,
    top: cardRect.top - MARGIN,
    width: cardRect.width + 2 * MARGIN,
    height: cardRect.height + 2 * MARGIN,
  };
  return (
    <div className={styles.tour}>
      <div className={styles.spotlight} style={box} />
      <div
        {...dialog}
        className={styles.step}
        style={{
          left: cardRect.left,
          top: `min(${cardRect.bottom + 2 * MARGIN}px, 100vh - ${STEP_SPACE}px)`,
        }}
      >
        <h2 id={titleId}>自动填写</h2>
        <p>{SMART_FILL_HELP}</p>
        <div>
          <Button tone="quiet" size="small" onClick={onClose}>
            跳过
          </Button>
          <Button tone="primary" size="small" onClick={onClose}>
            知道了
          </Button>
        </div>
      </div>
    </div>
  );
}
