import { ChevronLeft, ChevronRight } from 'lucide-react';
import { useCallback, useEffect, useRef, useState, type CSSProperties } from 'react';
import styles from './cards.module.css';
import type { ExploreBannerSlide } from './records';

const AUTO_ADVANCE_MS = 4000;

interface Props {
  slides: readonly ExploreBannerSlide[];
  onSlidePress(slide: ExploreBannerSlide): void;
}

/** Slides that change automatically; paused with reduced motion and while a slide has the keyboard focus. */
export function ChatEmptyCaseCarousel({ slides, onSlidePress }: Props) {
  const count = slides.length;
  const pager = useRef<HTMLDivElement>(null);
  const [current, setCurrent] = useState(0);
  const latest = useRef(0);
  const show = useCallback((index: number) => {
    latest.current = index;
    setCurrent(index);
  }, []);

  const goTo = useCallback(
    (index: number) => {
      const { current: view } = pager;
      if (!view?.clientWidth) return;
      view.scrollTo({ left: index * view.clientWidth, behavior: 'smooth' });
      show(index);
    },
    [show],
  );
  const go = useCallback((step: number) => goTo((latest.current + step + count) % count), [count, goTo]);
  useEffect(() => {
    if (count < 2) return;
    const timer = setInterval(() => {
      const { current: view } = pager;
      if (!view?.clientWidth || view.querySelector(':focus-visible')) return;
      if (!matchMedia('(prefers-reduced-motion: reduce)').matches) go(1);
    }, AUTO_ADVANCE_MS);
    return () => clearInterval(timer);
  }, [count, go]);

  return (
    <div className={styles.card} data-layout="wide">
      <div
        ref={pager}
        className={styles.pager}
        style={{ '--slides': count } as CSSProperties}
        onScrollEnd={({ currentTarget: { scrollLeft, clientWidth } }) =>
          show(Math.min(count - 1, Math.max(0, Math.round(scrollLeft / clientWidth))))
        }
      >
        {slides.map((slide, index) => (
          <button
            key={slide.id}
            type="button"
            aria-label={slide.title || '打开'}
            onClick={() => onSlidePress(slide)}
            // Browsers do not scroll to a slide that is already partly visible.
            onFocus={({ currentTarget }) => currentTarget.matches(':focus-visible') && goTo(index)}
          >
            <img className={styles.cover} src={slide.imageUrl} alt="" loading="lazy" />
            <span className={styles.band}>
              <strong>{slide.title}</strong>
              <span className={styles.line}>{slide.subtitle}</span>
            </span>
          </button>
        ))}
      </div>
      {count > 1 ? (
        <>
          <div className={styles.dots} aria-hidden>
            {slides.map(({ id }, index) => (
              <span key={id} data-current={index === current || undefined} />
            ))}
          </div>
          <button type="button" className={styles.step} aria-label="上一张" onClick={() => go(-1)}>
            <ChevronLeft size={18} aria-hidden />
          </button>
          <button type="button" className={styles.step} aria-label="下一张" onClick={() => go(1)}>
            <ChevronRight size={18} aria-hidden />
          </button>
        </>
      ) : null}
    </div>
  );
}
