import { useEffect, useEffectEvent, useId, useLayoutEffect, useRef, useState } from 'react';
import { Button } from '@/design/controls/button';
import { OverlayPortal, useFocusTrap, useOverlay } from '@/design/overlay';
import { getElectronWindowAPI, TITLE_BAR_HEIGHT } from '@/shell/frame/DesktopWindowTitleBar';
import { TOUR_STEPS, type TourStep } from '@/conversation/tour';
import { BEFORE, type TourEvent } from './flow';
import { beside, type Box } from './beside';
import { STEP_TEXTS } from './steps';
import styles from './tour.module.css';

const SPOTLIGHT_PAD = 10;
/** Results are read first, and a list may be long. */
const APPEARS_WITHIN_MS = 15_000;
/** A place that is drawn anew is gone for a moment. */
const RETURNS_WITHIN_MS = 1000;
const ORDER = Object.keys(TOUR_STEPS) as TourStep[];

/** The element with the step's id, or what a hidden one stands in front of. */
function placeOf(step: TourStep): HTMLElement | null {
  const id = step === 'send' || step === 'askAboutQuote' ? TOUR_STEPS.box : TOUR_STEPS[step];
  const mark = document.querySelector<HTMLElement>(`[data-tour=${id}]`);
  return mark?.hidden ? (mark.nextElementSibling as HTMLElement | null) : mark;
}

/** Follows the step's place wherever it moves or grows; null until it is there. */
function usePlace(step: TourStep, onLost: () => void): Box | null {
  const [box, setBox] = useState<Box | null>(null);
  const lost = useEffectEvent(onLost);
  useEffect(() => {
    let isFound = false;
    let seenAt = performance.now();
    let frame = requestAnimationFrame(function look(now) {
      const place = placeOf(step);
      if (place) {
        if (!isFound) {
          place.style.scrollMargin = `${SPOTLIGHT_PAD}px`;
          place.scrollIntoView({ block: 'nearest' });
        }
        isFound = true;
        seenAt = now;
        const { left, top, right, bottom } = place.getBoundingClientRect();
        setBox((old) =>
          old?.left === left && old.top === top && old.right === right && old.bottom === bottom
            ? old
            : { left, top, right, bottom },
        );
      } else if (now - seenAt > (isFound ? RETURNS_WITHIN_MS : APPEARS_WITHIN_MS)) return lost();
      frame = requestAnimationFrame(look);
    });
    return () => cancelAnimationFrame(frame);
  }, [step]);
  return box;
}

interface SpotlightProps {
  step: TourStep;
  tell: (event: TourEvent) => void;
}

/** Lights one place of the page and explains it. Only that place, the explanation and the title bar take presses. */
export function Spotlight({ step, tell }: SpotlightProps) {
  const place = usePlace(step, () => tell({ type: 'lost' }));
  return place ? (
    <OverlayPortal layer="overlay">
      <Lit place={place} step={step} tell={tell} />
    </OverlayPortal>
  ) : null;
}

function Lit({ place, step, tell }: SpotlightProps & { place: Box }) {
  const titleBar = getElectronWindowAPI() ? TITLE_BAR_HEIGHT : 0;
  const hole = {
    left: Math.max(0, place.left - SPOTLIGHT_PAD),
    top: Math.max(0, place.top - SPOTLIGHT_PAD - titleBar),
    right: place.right + SPOTLIGHT_PAD,
    bottom: place.bottom + SPOTLIGHT_PAD - titleBar,
  };
  const width = hole.right - hole.left;
  const height = hole.bottom - hole.top;
  const shown = useEffectEvent(() => tell({ type: 'shown' }));
  useEffect(() => shown(), []);
  return (
    <div className={styles.page} style={{ top: titleBar }}>
      <div className={styles.light} style={{ left: hole.left, top: hole.top, width, height }} />
      <i style={{ inset: 0, bottom: 'auto', height: hole.top }} />
      <i style={{ inset: 0, top: hole.bottom }} />
      <i style={{ left: 0, top: hole.top, width: hole.left, height }} />
      <i style={{ left: hole.right, right: 0, top: hole.top, height }} />
      <Explanation hole={hole} step={step} tell={tell} />
    </div>
  );
}

function Explanation({ hole, step, tell }: SpotlightProps & { hole: Box }) {
  const [titleId, textId] = [useId(), useId()];
  const box = useRef<HTMLDivElement>(null);
  useOverlay({ open: true, kind: 'guide', onEscape: () => tell({ type: 'skip' }) });
  useFocusTrap(box, true);
  useLayoutEffect(() => {
    const words = box.current;
    const page = words?.parentElement;
    if (!words || !page) return;
    const { left, top } = beside(
      hole,
      { width: words.offsetWidth, height: words.offsetHeight },
      { width: page.clientWidth, height: page.clientHeight },
    );
    words.style.translate = `${left}px ${top}px`;
  });

  const { title, content } = STEP_TEXTS[step];
  const before = BEFORE[step];
  return (
    <div
      ref={box}
      role="dialog"
      aria-modal
      aria-labelledby={titleId}
      aria-describedby={textId}
      tabIndex={-1}
      data-sw-ring="none"
      className={styles.words}
    >
      <h2 id={titleId}>{title}</h2>
      <p id={textId}>{content}</p>
      <div className={styles.foot}>
        <span className={styles.dots} role="img" aria-label={`第 ${ORDER.indexOf(step) + 1} 步，共 6 步`}>
          {ORDER.map((name) => (
            <i key={name} data-now={name === step || undefined} />
          ))}
        </span>
        <Button tone="quiet" size="small" onClick={() => tell({ type: 'skip' })}>
          跳过
        </Button>
        {before && placeOf(before) ? (
          <Button size="small" onClick={() => tell({ type: 'back' })}>
            上一步
          </Button>
        ) : null}
        <Button tone="primary" size="small" onClick={() => tell({ type: 'next' })}>
          {step === 'askAboutQuote' ? '开启澜策之旅' : '下一步'}
        </Button>
      </div>
    </div>
  );
}
