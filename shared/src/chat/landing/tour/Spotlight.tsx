import { useEffect, useEffectEvent, useId, useLayoutEffect, useRef, useState } from 'react';
import { Button } from '@/design/controls/button';
import { OverlayPortal, useFocusTrap, useOverlay } from '@/design/overlay';
import { getElectronWindowAPI, TITLE_BAR_HEIGHT } from '@/shell/frame/DesktopWindowTitleBar';
import { TOUR_STEPS, type TourStep } from '@/conversation/tour';
import { PREVIOUS_STEP, type TourEvent } from './flow';
import { placeBeside, type Box } from './place-beside';
import { STEP_TEXTS } from './steps';
import styles from './tour.module.css';

const SPOTLIGHT_PAD = 10;
/** The list of companies that a step explains appears only at the end of an answer. */
const FIRST_APPEARANCE_TIMEOUT_MS = 15_000;
/** An element that is rendered again is missing for a moment. */
const REAPPEARANCE_TIMEOUT_MS = 1000;
const ORDER = Object.keys(TOUR_STEPS) as TourStep[];

/**
 * Returns the element with the step's id, or the one after it if that is a hidden marker. Steps about a text in the text
 * box have no element of their own.
 */
function findStepElement(step: TourStep): HTMLElement | null {
  const id = step === 'send' || step === 'askAboutQuote' ? TOUR_STEPS.box : TOUR_STEPS[step];
  const marker = document.querySelector<HTMLElement>(`[data-tour=${id}]`);
  return marker?.hidden ? (marker.nextElementSibling as HTMLElement | null) : marker;
}

/** Tracks the position of the step's element; null until it exists. */
function useStepPosition(step: TourStep, onLost: () => void): Box | null {
  const [box, setBox] = useState<Box | null>(null);
  const notifyLost = useEffectEvent(onLost);
  useEffect(() => {
    let isFound = false;
    let seenAt = performance.now();
    let frame = requestAnimationFrame(function update(now) {
      const element = findStepElement(step);
      if (element) {
        if (!isFound) {
          element.style.scrollMargin = `${SPOTLIGHT_PAD}px`;
          element.scrollIntoView({ block: 'nearest' });
        }
        isFound = true;
        seenAt = now;
        const { left, top, right, bottom } = element.getBoundingClientRect();
        setBox((old) =>
          old?.left === left && old.top === top && old.right === right && old.bottom === bottom
            ? old
            : { left, top, right, bottom },
        );
      } else if (now - seenAt > (isFound ? REAPPEARANCE_TIMEOUT_MS : FIRST_APPEARANCE_TIMEOUT_MS))
        return notifyLost();
      frame = requestAnimationFrame(update);
    });
    return () => cancelAnimationFrame(frame);
  }, [step]);
  return box;
}

interface SpotlightProps {
  step: TourStep;
  dispatch: (event: TourEvent) => void;
}

/** Highlights one element and explains it. The rest of the page is blocked, except the title bar. */
export function Spotlight({ step, dispatch }: SpotlightProps) {
  const position = useStepPosition(step, () => dispatch({ type: 'lost' }));
  return position ? (
    <OverlayPortal layer="overlay">
      <Highlight place={position} step={step} dispatch={dispatch} />
    </OverlayPortal>
  ) : null;
}

function Highlight({ place, step, dispatch }: SpotlightProps & { place: Box }) {
  const titleBar = getElectronWindowAPI() ? TITLE_BAR_HEIGHT : 0;
  const hole = {
    left: Math.max(0, place.left - SPOTLIGHT_PAD),
    top: Math.max(0, place.top - SPOTLIGHT_PAD - titleBar),
    right: place.right + SPOTLIGHT_PAD,
    bottom: place.bottom + SPOTLIGHT_PAD - titleBar,
  };
  const width = hole.right - hole.left;
  const height = hole.bottom - hole.top;
  const shown = useEffectEvent(() => dispatch({ type: 'shown' }));
  useEffect(() => shown(), []);
  return (
    <div className={styles.page} style={{ top: titleBar }}>
      <div className={styles.light} style={{ left: hole.left, top: hole.top, width, height }} />
      {/* Four areas around the highlighted element, which block clicks. */}
      <i style={{ inset: 0, bottom: 'auto', height: hole.top }} />
      <i style={{ inset: 0, top: hole.bottom }} />
      <i style={{ left: 0, top: hole.top, width: hole.left, height }} />
      <i style={{ left: hole.right, right: 0, top: hole.top, height }} />
      <Explanation hole={hole} step={step} dispatch={dispatch} />
    </div>
  );
}

function Explanation({ hole, step, dispatch }: SpotlightProps & { hole: Box }) {
  const [titleId, textId] = [useId(), useId()];
  const box = useRef<HTMLDivElement>(null);
  useOverlay({ open: true, kind: 'guide', onEscape: () => dispatch({ type: 'skip' }) });
  useFocusTrap(box, true);
  useLayoutEffect(() => {
    const explanation = box.current;
    const page = explanation?.parentElement;
    if (!explanation || !page) return;
    const { left, top } = placeBeside(
      hole,
      { width: explanation.offsetWidth, height: explanation.offsetHeight },
      { width: page.clientWidth, height: page.clientHeight },
    );
    explanation.style.translate = `${left}px ${top}px`;
  });

  const { title, content } = STEP_TEXTS[step];
  const previousStep = PREVIOUS_STEP[step];
  return (
    // Enter continues as long as no button has the focus.
    // oxlint-disable-next-line jsx-a11y/no-noninteractive-element-interactions
    <div
      ref={box}
      role="dialog"
      aria-modal
      aria-labelledby={titleId}
      aria-describedby={textId}
      tabIndex={-1}
      data-sw-ring="none"
      className={styles.words}
      onKeyDown={({ key, target, currentTarget }) => {
        if (key === 'Enter' && target === currentTarget) dispatch({ type: 'next' });
      }}
    >
      <h2 id={titleId}>{title}</h2>
      <p id={textId}>{content}</p>
      <div className={styles.foot}>
        <span className={styles.dots} role="img" aria-label={`第 ${ORDER.indexOf(step) + 1} 步，共 6 步`}>
          {ORDER.map((name) => (
            <i key={name} data-now={name === step || undefined} />
          ))}
        </span>
        <Button tone="quiet" size="small" onClick={() => dispatch({ type: 'skip' })}>
          跳过
        </Button>
        {previousStep && findStepElement(previousStep) ? (
          <Button size="small" onClick={() => dispatch({ type: 'back' })}>
            上一步
          </Button>
        ) : null}
        <Button tone="primary" size="small" onClick={() => dispatch({ type: 'next' })}>
          {step === 'askAboutQuote' ? '开启澜策之旅' : '下一步'}
        </Button>
      </div>
    </div>
  );
}
