import { useRef, type ReactNode } from 'react';
import { laterPart } from '@/platform/later-part';
import { useCrossPlatformEvent } from '@/platform/events';
import type { WindowFlags } from '../window/model/flags';
import type { CasePreviewItem } from '../window/slots';
import { EmptyVostrelHeaderRow } from './EmptyVostrelHeaderRow';
import styles from './landing.module.css';
import { PromoStrip } from './slots';
import { FloatingComposer, useDock } from './use-dock';
// Uses the first screen's stylesheet, so that the lazy part needs one file less.
import './prompts/quick-prompts.module.css';

const QuickPrompts = laterPart(
  async () => (await import('./prompts/PrebuiltPromptButtons')).PrebuiltPromptButtons,
  {
    isVisibleAtStart: true,
  },
);
const ExploreSection = laterPart(
  async () => (await import('./explore/ChatEmptyCaseSection')).ChatEmptyCaseSection,
);

/**
 * Scroll position from which the page snaps to the examples, in px. Only reached in windows of about this height, as
 * the examples start at the end of the first viewport.
 */
const DESKTOP_EXPLORE_SNAP_TRIGGER_PX = 4000;
/** Within this distance the examples count as reached. */
const DESKTOP_EXPLORE_SNAP_REACHED_MARGIN = 20;

/** Returns true if the page should scroll on to the examples after a scroll has ended. */
const shouldSnapToExamples = (offset: number, exploreTop: number): boolean =>
  offset >= DESKTOP_EXPLORE_SNAP_TRIGGER_PX && offset < exploreTop - DESKTOP_EXPLORE_SNAP_REACHED_MARGIN;

interface LandingProps {
  chatId: number;
  isPhone: boolean;
  isEmbedded: boolean;
  isOrgMember: boolean;
  promotions: WindowFlags['promotions'];
  /** Rendered in exactly one place; null if the user cannot write here. */
  composer: ReactNode;
  onCasePress(item: CasePreviewItem): void;
  onUrlPreview(link: { url: string; title: string }): void;
}

/**
 * Start page of a chat without messages. The composer is below the greeting; when the user scrolls on to the
 * examples, it floats at the bottom. Greeting and composer render at once, everything else loads into
 * reserved space.
 */
export function Landing(props: LandingProps) {
  const { chatId, isPhone, isEmbedded, isOrgMember, promotions, composer, onCasePress, onUrlPreview } = props;
  const area = useRef<HTMLDivElement>(null);
  const slot = useRef<HTMLDivElement>(null);
  const examples = useRef<HTMLDivElement>(null);
  const dock = useDock(area, slot, composer !== null);

  const showExamples = () => examples.current?.scrollIntoView({ behavior: 'smooth' });
  useCrossPlatformEvent('setPrebuildPrompt', (request) => {
    // A floating composer is already visible.
    if (request?.revealComposer && !dock.isFloating) area.current?.scrollTo({ top: 0, behavior: 'smooth' });
  });

  return (
    <div className={styles.landing} data-phone={isPhone || undefined}>
      <div
        ref={area}
        className={styles.area}
        onScrollEnd={() => {
          const { current: view } = area;
          if (view && examples.current && shouldSnapToExamples(view.scrollTop, examples.current.offsetTop))
            showExamples();
        }}
      >
        <div className={styles.first}>
          <div className={styles.intro}>
            <div className={styles.greeting}>
              <EmptyVostrelHeaderRow isOrgMember={isOrgMember} />
              <p>今天可以帮你做点什么？你可以尝试问我：</p>
            </div>
            <div className={styles.prompts}>
              <QuickPrompts selectedConversationId={chatId} onUrlPreview={onUrlPreview} />
            </div>
          </div>
          {composer ? (
            <div ref={slot} className={styles.slot} data-composer-slot style={{ minHeight: dock.slotHeight }}>
              {/* Markers for `useDock`: while one of them is out of view, the composer floats. */}
              <span className={styles.sight} />
              <span className={styles.sight} data-below-banner />
              {dock.isFloating ? null : composer}
            </div>
          ) : null}
        </div>
        {isPhone ? <PromoStrip promotions={promotions} /> : null}
        <div ref={examples} className={styles.examples}>
          <ExploreSection
            isMobile={isPhone}
            onCasePress={onCasePress}
            onUrlPreview={onUrlPreview}
            onExplorePress={isPhone ? undefined : showExamples}
          />
        </div>
      </div>
      {dock.isFloating ? (
        <FloatingComposer dock={dock} isEmbedded={isEmbedded}>
          {composer}
        </FloatingComposer>
      ) : null}
    </div>
  );
}
